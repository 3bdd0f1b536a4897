/*
 * Runs the package tools against a small made-up project in a temporary folder. Each test starts
 * with one complete package and a saved file count, changes `node_modules`, and calls the tools in
 * a separate Node process. The exit status and the files left behind show what they did.
 */
import { spawnSync } from 'node:child_process'
import { cpSync, existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'

let folder: string
const there = (file: string) => existsSync(join(folder, file))
const write = (file: string, text: string) => writeFileSync(join(folder, file), text, { mode: 0o755 })

/** Runs a function of the tools in the folder. npm is replaced by a script that deletes all packages and fails. */
const run = (name: string) =>
  spawnSync(process.execPath, ['--input-type=module', '-e', `(await import('./build/tools.mjs')).${name}()`], {
    cwd: folder,
    env: { ...process.env, PATH: `${join(folder, 'bin')}:${process.env.PATH}` },
  }).status

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'quorvel-packages-'))
  for (const name of ['build', 'bin', 'node_modules/one']) mkdirSync(join(folder, name), { recursive: true })
  // The tools work in the parent of their own folder, so these copies act on the temporary project
  // and not on the real one.
  for (const file of ['node.mjs', 'tools.mjs']) cpSync(join(import.meta.dirname, file), join(folder, 'build', file))
  // An installation that fails passes on npm's status. So 7 proves that npm was called, and 0 that
  // it was not.
  write('bin/npm', '#!/bin/sh\nrm -rf node_modules\nexit 7\n')
  const lock = JSON.stringify({ packages: { 'node_modules/one': { version: '1.0.0' } } })
  for (const file of ['package-lock.json', 'node_modules/.package-lock.json']) write(file, lock)
  for (const file of ['package.json', 'part.js']) write(`node_modules/one/${file}`, '{}')
  // Saves 3: the folder `one` and its two files. Hidden entries such as the lock file do not
  // count. Without `part.js`, 2 are left, which is fewer than saved.
  run('saveFileCount')
})
afterEach(() => rmSync(folder, { recursive: true }))

test('complete packages are not installed again, not even in a copy of the folder', () => {
  // Copying changes the files' times, but the tools compare only versions and the number of files.
  cpSync(join(folder, 'node_modules'), join(folder, 'copy'), { recursive: true })
  rmSync(join(folder, 'node_modules'), { recursive: true })
  cpSync(join(folder, 'copy'), join(folder, 'node_modules'), { recursive: true })
  expect(run('installPackages')).toBe(0)
})

test('a package that lacks a file is installed again; if that fails, its other files are restored', () => {
  rmSync(join(folder, 'node_modules/one/part.js'))
  expect(run('installPackages')).toBe(7)
  expect(there('node_modules/one/package.json')).toBe(true)
  expect(there('node_modules.former')).toBe(false)
})
