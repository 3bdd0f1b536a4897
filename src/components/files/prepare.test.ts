/*
 * Checks which files prepareFiles refuses, by the message it returns instead of a list, and how it
 * labels those it accepts.
 */
import { expect, test } from 'vitest'
import { prepareFiles } from './prepare'

const file = (name: string, size = 1, type = '') => new File([new Uint8Array(size)], name, { type })

// The limits are tested at their edge: ten files where nine are allowed, and one byte above 20 MB.
test.each([
  [Array.from({ length: 10 }, () => file('a.txt')), '附件数量已达上限！'],
  [[file('a.txt'), file('空.txt', 0)], '“空.txt”是空文件，不能上传'],
  [[file('工具.EXE')], '不能上传程序文件“工具.EXE”'],
  [[file('图纸.zip', 20 * 1024 * 1024 + 1)], '“图纸.zip”超过20MB，不能上传'],
])('invalid files are rejected with a message before the upload', async (files, message) => {
  expect(await prepareFiles(files)).toBe(message)
})

test('a small picture is uploaded without its name, other files with it', async () => {
  const [picture, drawing, text] = (await prepareFiles([
    file('a.PNG', 250_000, 'image/png'),
    file('b.svg', 10, 'image/svg+xml'),
    file('c.txt', 10, 'text/plain'),
  ])) as Exclude<Awaited<ReturnType<typeof prepareFiles>>, string>
  // 250,000 bytes give a data URL of 22 + 83,334 * 4 = 333,358 characters, below 409,600, so the
  // bytes stay as they are and just the type changes.
  expect([picture!.name, picture!.content.type, picture!.content.size]).toEqual([undefined, 'image/jpeg', 250_000])
  expect([drawing!.name, drawing!.content.type]).toEqual(['b.svg', 'image/svg+xml'])
  expect(text!.name).toBe('c.txt')
})
