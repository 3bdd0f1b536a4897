/*
 * Checks what happens to chosen files before, during and after the upload. The first test makes
 * its own JPEGs: `photo` draws one in the browser, `withOrientation` marks copies of it as
 * rotated, and `look` examines what the server returns. The others slow the upload down or
 * navigate away, and check that the files are still there afterwards.
 */
import { expect, test, type User } from './app'

/** Adds an EXIF orientation to a JPEG, as cameras do for rotated pictures. */
function withOrientation(jpeg: Buffer, orientation: number) {
  const exif = Buffer.from('ffe100224578696600004949' + '2a00080000000100120103000100000000000000' + '00000000', 'hex')
  // Overwrites two zero bytes of the template, in little-endian order.
  exif.writeUInt16LE(orientation, 28)
  // A JPEG begins with a two-byte start marker, so the segment goes right behind it.
  return Buffer.concat([jpeg.subarray(0, 2), exif, jpeg.subarray(2)])
}

/** A photo of 800 × 400 pixels with a red upper left corner. It is large enough to be compressed before the upload. */
async function photo({ page }: User) {
  const address = await page.evaluate(() => {
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: 800, height: 400 })
    const pen = canvas.getContext('2d')!
    const noise = pen.createImageData(800, 400)
    // Every fourth byte is the opacity, which stays at 255. The others get a repeatable noise from
    // 0 to 250, such as 0, 138, 25 for the first pixel, because noise compresses badly and keeps
    // the file large.
    for (let at = 0; at < noise.data.length; at++) noise.data[at] = at % 4 === 3 ? 255 : (at * 7919) % 251
    pen.putImageData(noise, 0, 0)
    pen.fillStyle = 'red'
    pen.fillRect(0, 0, 100, 100)
    return canvas.toDataURL('image/jpeg', 1)
  })
  return Buffer.from(address.split(',')[1]!, 'base64')
}

/** Dimensions and file size of an uploaded picture, and the corner that is red. */
const look = ({ page }: User, address: string) =>
  page.evaluate(async (url) => {
    const content = await (await fetch(url)).blob()
    const picture = await createImageBitmap(content)
    const { width, height } = picture
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width, height })
    const pen = canvas.getContext('2d')!
    pen.drawImage(picture, 0, 0)
    const isRed = (x: number, y: number) => {
      const [red = 0, green = 0, blue = 0] = pen.getImageData(x, y, 1, 1).data
      // Allows for some loss, since compression does not keep the red at exactly 255, 0, 0.
      return red > 200 && green < 60 && blue < 60
    }
    // Samples the middle of where the red square of 100 pixels would be. The fourth corner is the
    // answer if none of these is red.
    const corners = { 'upper left': [50, 50], 'upper right': [width - 50, 50], 'lower left': [50, height - 50] }
    const corner = Object.entries(corners).find(([, [x, y]]) => isRed(x!, y!))?.[0] ?? 'lower right'
    return { width, height, corner, size: content.size }
  }, address)

test('large photos are compressed and rotated before the upload, other files stay unchanged', async ({ openApp }) => {
  const me = await openApp({ as: 'staff', at: '/feedback' })
  await me.see('上传文件')
  const jpeg = await photo(me)
  expect(jpeg.length).toBeGreaterThan(310_000)

  // One answer holds the addresses in the order of the files, so index 4 below is the text file.
  const answer = me.page.waitForResponse(/uploadFile/)
  await me.page.locator('input[type=file]').setInputFiles([
    ...[1, 3, 6, 8].map((orientation) => ({
      name: `${orientation}.JPG`, mimeType: 'image/jpeg', buffer: withOrientation(jpeg, orientation),
    })),
    { name: '说明.txt', mimeType: 'text/plain', buffer: Buffer.from('原样') },
  ])
  const { data } = (await (await answer).json()) as { data: string[] }
  const pictures = []
  for (const address of data.slice(0, 4)) pictures.push(await look(me, address))

  // Orientation 1 changes nothing, and 3 is a half turn. 6 and 8 are quarter turns, clockwise and
  // counterclockwise, so width and height are swapped.
  expect(pictures).toMatchObject([
    { width: 800, height: 400, corner: 'upper left' },
    { width: 800, height: 400, corner: 'lower right' },
    { width: 400, height: 800, corner: 'upper right' },
    { width: 400, height: 800, corner: 'lower left' },
  ])
  for (const { size } of pictures) expect(size).toBeLessThan(jpeg.length / 2)
  expect(await (await fetch(data[4]!)).text()).toBe('原样')
  await me.see('说明.txt')
})

test('a form is not sent while a file is still uploading', async ({ openApp }) => {
  const { page, see, spoil, tap } = await openApp({ as: 'staff', at: '/feedback' })
  await page.locator('textarea').fill('希望增加打印功能')
  await page.locator('input[type=tel]').fill('13800000005')
  await spoil('/api/public/uploadFile', { mode: 'slow', delay: 1500 })
  const file = { name: '样张.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') }
  await page.locator('input[type=file]').setInputFiles(file)
  await tap('确定')
  await see('附件正在上传，请稍候')
  // The test takes the file name as the sign that the upload is over and the form can be sent.
  await see('样张.pdf')
  const sent = page.waitForRequest(/opinion/)
  await tap('确定')
  expect((await sent).postData()).toContain('样张.pdf')
})

test('a step back does not close a comment while its file is still uploading', async ({ openApp }) => {
  const { page, see, spoil, tap } = await openApp({ as: 'approver', at: '/billDocument' })
  await page.locator('.doc-card').getByRole('heading').first().click()
  await tap('添加评论')
  await spoil('/api/public/uploadFile', { mode: 'slow', delay: 1500 })
  const file = { name: '核对.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') }
  await page.locator('input[type=file]').setInputFiles(file)
  await page.goBack()
  await see('附件正在上传，请稍候')
  await see('核对.pdf')
  // With the upload finished, the same step back now closes the comment, but not the document
  // below it, which still offers 添加评论.
  await page.goBack()
  await expect(page.getByText('核对.pdf')).toHaveCount(0)
  await see('添加评论')
})

test('navigation closes a picture preview, and unsent feedback is restored', async ({ openApp }) => {
  const me = await openApp({ as: 'staff', at: '/feedback' })
  const { page, open, see } = me
  const text = page.locator('textarea')
  await text.fill('希望增加打印功能')
  await page.locator('input[type=file]').setInputFiles({ name: '样张.jpg', mimeType: 'image/jpeg', buffer: await photo(me) })
  await see('样张.jpg')
  await page.locator('img').last().click()
  const picture = page.locator('.van-image-preview')
  await picture.waitFor()
  // Changes only the hash, so the app is not reloaded between leaving the form and coming back.
  await open('/mineInfo')
  await picture.waitFor({ state: 'hidden' })
  await open('/feedback')
  await see('样张.jpg')
  await expect(text).toHaveValue('希望增加打印功能')
})
