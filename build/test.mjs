// Runs all checks for a change. Each step prints one line if it passes, and its whole output if it fails.
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildDemo, installChromium, installPackages, npx } from './tools.mjs'

installPackages()
const folder = mkdtempSync(join(tmpdir(), 'quorvel-test-'))
const site = join(folder, 'site')
/** Compares the contents of files, since a checkout changes all modification times. */
const LINT_CACHE = ['--cache', '--cache-strategy=content', '--cache-location=node_modules/.cache/lint.json']
const tests = { passed: 0, failed: 0 }

async function step(name, run) {
  const start = Date.now()
  try {
    const info = await run()
    console.log(`✓ ${name}  ${((Date.now() - start) / 1000).toFixed(1)} s${info ? `  ${info}` : ''}`)
  } catch (error) {
    console.log(`✗ ${name}\n\n${error.message}\n`)
    throw error
  }
}

/** Runs tests that write a report, and adds its counts to the totals. */
async function count(program, args, countsIn) {
  const report = join(folder, `${program}.json`)
  try {
    await npx(program, args, { env: { ...process.env, SITE: site, PLAYWRIGHT_JSON_OUTPUT_FILE: report } })
  } finally {
    // There is no report if the tests could not start.
    if (existsSync(report)) {
      const [passed, failed] = countsIn(JSON.parse(readFileSync(report, 'utf8')))
      tests.passed += passed
      tests.failed += failed
    }
  }
}

const unitTests = () =>
  count(
    'vitest',
    ['run', '--reporter=default', '--reporter=json', `--outputFile=${join(folder, 'vitest.json')}`],
    ({ numPassedTests, numFailedTests }) => [numPassedTests, numFailedTests],
  )
const browserTests = () =>
  count('playwright', ['test', '--forbid-only', '--reporter=dot,json'], ({ stats }) => [stats.expected, stats.unexpected])

const built = step('Build', async () => void (await buildDemo(site, '--manifest')))
const chromium = step('Chromium', installChromium)
const steps = await Promise.allSettled([
  built,
  chromium,
  built.then(() => step('Sizes', () => npx('tsx', ['build/sizes.ts', site]).then((info) => info.trim()))),
  Promise.all([built, chromium]).then(() => step('Browser tests', browserTests)),
  // The build updates the types of the widgets.
  built.then(() => step('Types', () => npx('vue-tsc', ['--noEmit', '-p', '.']))),
  step('Linter', () => npx('eslint', ['.', '--max-warnings=0', ...LINT_CACHE])),
  step('Unit tests', unitTests),
])
rmSync(folder, { recursive: true })

console.log(`\n${tests.passed} passed, ${tests.failed} failed`)
process.exit(steps.every(({ status }) => status === 'fulfilled') ? 0 : 1)
