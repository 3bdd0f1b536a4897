// All that must hold before a change goes in. Each step says one line when it is well and everything when it is not.
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildDemo, installChromium, installPackages, npx } from './tools.mjs'

installPackages()
const folder = mkdtempSync(join(tmpdir(), 'quorvel-test-'))
const site = join(folder, 'site')
/** Files are known by what is in them: a checkout gives all of them a new time. */
const LINT_CACHE = ['--cache', '--cache-strategy=content', '--cache-location=node_modules/.cache/lint.json']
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

/** Runs tests that leave a report, and adds up what it counts. */
async function count(program, args, countsIn) {
  const report = join(folder, `${program}.json`)
  try {
    await npx(program, args, { env: { ...process.env, SITE: site, PLAYWRIGHT_JSON_OUTPUT_FILE: report } })
  } finally {
    // There is none when the tests could not even begin.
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
  built.then(() => step('Sizes', () => npx('tsx', ['build/sizes.ts', site]).then((told) => told.trim()))),
  Promise.all([built, chromium]).then(() => step('Browser tests', browserTests)),
  // The build renews the types of the widgets.
  built.then(() => step('Types', () => npx('vue-tsc', ['--noEmit', '-p', '.']))),
  step('Linter', () => npx('eslint', ['.', '--max-warnings=0', ...LINT_CACHE])),
  step('Unit tests', unitTests),
])
rmSync(folder, { recursive: true })

console.log(`\n${tests.passed} passed, ${tests.failed} failed`)
process.exit(steps.every(({ status }) => status === 'fulfilled') ? 0 : 1)
