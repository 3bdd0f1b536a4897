// All that must hold before a change goes in. Each step says one line when it is well and everything when it is not.
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildDemo, installChromium, installPackages, npx } from './tools.mjs'

const folder = mkdtempSync(join(tmpdir(), 'quorvel-test-'))
const site = join(folder, 'site')
const tests = { passed: 0, failed: 0 }

async function step(name, run) {
  const start = Date.now()
  try {
    const told = await run()
    console.log(`✓ ${name}  ${((Date.now() - start) / 1000).toFixed(1)} s${told ? `  ${told}` : ''}`)
  } catch (error) {
    console.log(`✗ ${name}\n\n${error.message}\n`)
    throw error
  }
}

async function vitest(...projects) {
  const report = join(folder, `${projects[0]}.json`)
  const args = ['run', '--reporter=default', '--reporter=json', `--outputFile=${report}`]
  try {
    await npx('vitest', [...args, ...projects.flatMap((name) => ['--project', name])], { env: { ...process.env, SITE: site } })
  } finally {
    // There is none when the tests could not even begin.
    if (existsSync(report)) {
      const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, 'utf8'))
      tests.passed += numPassedTests
      tests.failed += numFailedTests
    }
  }
}

let well = true
try {
  installPackages()
  await step('Chromium', installChromium)
  // The build also writes the types of the widgets, which the compiler needs.
  await step('Build', () => buildDemo(site, '--manifest'))
  const checks = await Promise.allSettled([
    step('Sizes', () => npx('tsx', ['build/sizes.ts', site]).then((told) => told.trim())),
    step('Types', () => npx('vue-tsc', ['--noEmit', '-p', '.'])),
    step('Linter', () => npx('eslint', ['.', '--max-warnings=0'])),
    step('Unit tests', () => vitest('app', 'server')),
  ])
  if (checks.some(({ status }) => status === 'rejected')) throw new Error()
  await step('Browser tests', () => vitest('browser'))
} catch {
  well = false
} finally {
  rmSync(folder, { recursive: true })
}
console.log(`\n${tests.passed} passed, ${tests.failed} failed`)
process.exit(well ? 0 : 1)
