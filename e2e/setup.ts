import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildDemo, installChromium } from '../build/tools.mjs'

/** One build of the app for all tests: the one in SITE, or else a fresh one. */
export default async function setup() {
  await installChromium()
  if (process.env.SITE) return
  const site = await mkdtemp(join(tmpdir(), 'quorvel-'))
  process.env.SITE = site
  await buildDemo(site)
  return () => rm(site, { recursive: true })
}
