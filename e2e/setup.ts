import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildDemo, installChromium } from '../build/tools.mjs'

/** Builds the app once for all tests, unless the setting SITE names the folder of an existing build. */
export default async function setup() {
  await installChromium()
  if (process.env.SITE) return
  const site = await mkdtemp(join(tmpdir(), 'quorvel-'))
  process.env.SITE = site
  await buildDemo(site)
  return () => rm(site, { recursive: true })
}
