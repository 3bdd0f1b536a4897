/*
 * Tests how files are uploaded, served, previewed and deleted through the HTTP app. The first test
 * requests the returned URLs from the app again; the second builds its lists directly with
 * `attachments` and sends only the deletion as a request.
 */
import { expect, test } from 'vitest'
import { app } from '../app'
import { signIn } from '../testing'
import { attachments } from './files'
import { companies } from './people'

const JPEG = new Uint8Array([0xff, 0xd8, 0xff, 0xe0])

test('uploaded files keep their order, and an HTML file is only offered as a download', async () => {
  const { user } = await signIn('13800000005')
  const form = new FormData()
  // Without a file name, FormData calls this part `blob`, so the `.jpg` expected below can only
  // come from the first bytes of the content.
  form.append('file', new Blob([JPEG], { type: 'image/jpeg' }))
  form.append('file', new Blob(['<script>alert(1)</script>'], { type: 'text/html' }), '合同.html')
  form.append('token', user.token)
  const upload = await app.request('/api/public/uploadFile', {
    method: 'POST', body: form, headers: { orgId: String(user.orgId) },
  })
  const { data } = (await upload.json()) as { data: string[] }
  const [picture, page] = await Promise.all(data.map((address) => app.request(address)))

  expect(data[0]).toMatch(/^http.*\.jpg$/)
  expect(picture.headers.get('Content-Type')).toBe('image/jpeg')
  expect(page.headers.get('Content-Type')).toBe('application/octet-stream')
  expect(page.headers.get('X-Content-Type-Options')).toBe('nosniff')
  expect(page.headers.get('Content-Disposition')).toMatch(/^attachment/)

  const preview = async (url: string) => (await app.request(`/kkfile/onlinePreview?url=${encodeURIComponent(url)}`)).text()
  expect(await preview(data[0])).toContain('<img')
  // An address outside the server's own `/files/` matches no stored file, and the page does not
  // repeat it.
  expect(await preview('http://elsewhere.example/a.jpg')).not.toContain('elsewhere')
})

test('deleting an attachment from a copied document does not affect the original', async () => {
  const ask = await signIn('13800000005')
  const original = attachments(companies[0], [{ url: 'a', attaName: 'a' }])
  // No former list is passed, so the copied entry gets a new id although the original already has
  // one.
  const copy = attachments(companies[0], original)
  const { attachmentId } = copy[0]
  const answer = await app.request(`/api/public/deleteattach?attachId=${attachmentId}&token=${ask.user.token}`, {
    headers: { orgId: String(ask.user.orgId) },
  })
  expect(await answer.json()).toMatchObject({ status: 200 })
  // Deleting splices the very array that `attachments` returned, so its length shows the effect.
  expect([original.length, copy.length]).toEqual([1, 0])
})
