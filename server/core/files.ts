import { randomUUID } from 'node:crypto'
import { extname } from 'node:path'
import { Hono } from 'hono'
import { html } from 'hono/html'
import type { Attachment } from '../../src/components/files/attachment'
import { inApprovedDocument } from './approval/documents'
import { callerOf, currentKeeper, get, type Keeper } from './operations'
import { Refusal, refuse } from './refusal'
import { origin } from './settings'
import { newId, registerState } from './store'

/** File types that the browser may display. All others are downloads, so that no uploaded file can run as a page. */
const inlineTypes: Record<string, string> = {
  '.jpg': 'image/jpeg',
  '.png': 'image/png',
  '.gif': 'image/gif',
  '.bmp': 'image/bmp',
  '.webp': 'image/webp',
  '.pdf': 'application/pdf',
  '.txt': 'text/plain; charset=utf-8',
}
/** First bytes of picture formats, since the phone uploads pictures without a file name. */
const signatures: [hex: string, extension: string][] = [
  ['ffd8ff', '.jpg'],
  ['89504e47', '.png'],
  ['47494638', '.gif'],
  ['424d', '.bmp'],
]
const MAX_SIZE = 20 * 1024 * 1024

interface Stored {
  name: string
  content: Uint8Array<ArrayBuffer>
}

const store = registerState(new Map<string, Stored>())

/** Stores a file and returns its URL. */
export function keepFile(content: Uint8Array<ArrayBuffer>, name = '') {
  const start = Buffer.from(content.subarray(0, 4)).toString('hex')
  const extension = signatures.find(([hex]) => start.startsWith(hex))?.[1] ?? extname(name).toLowerCase()
  const key = `${randomUUID()}${/^\.\w{1,8}$/.test(extension) ? extension : ''}`
  store.set(key, { name: name || key, content })
  return `${origin}/files/${key}`
}

export const files = new Hono()

files.post('/api/public/uploadFile', async (c) => {
  try {
    const body = await c.req.parseBody({ all: true })
    callerOf(body.token, c.req.header('orgId'))
    const parts = [body.file ?? []].flat().filter((part) => part instanceof File)
    if (!parts.length) refuse('请选择文件')
    if (parts.some(({ size }) => size > MAX_SIZE)) refuse('文件不能超过20MB')
    const data = []
    for (const part of parts) data.push(keepFile(new Uint8Array(await part.arrayBuffer()), part.name))
    return c.json({ status: 200, message: '上传成功', data })
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return c.json({ status: error.status, message: error.message, data: null }, error.status === 401 ? 401 : 200)
  }
})

files.get('/files/:key', (c) => {
  const key = c.req.param('key')
  const file = store.get(key)
  if (!file) return c.text('文件不存在', 404)
  const type = inlineTypes[extname(key)]
  const disposition = type ? 'inline' : 'attachment'
  return c.body(file.content, 200, {
    'Content-Type': type ?? 'application/octet-stream',
    'Content-Disposition': `${disposition}; filename*=UTF-8''${encodeURIComponent(file.name)}`,
    'X-Content-Type-Options': 'nosniff',
  })
})

/** Preview page: shows pictures, PDF and text, and offers other files for download. */
files.get('/kkfile/onlinePreview', (c) => {
  const address = c.req.query('url') ?? ''
  const key = address.startsWith(`${origin}/files/`) ? address.slice(`${origin}/files/`.length) : ''
  const file = store.get(key)
  const type = inlineTypes[extname(key)]
  const content = !file
    ? html`<p>文件不存在或已被删除</p>`
    : type?.startsWith('image/')
      ? html`<img src="/files/${key}" alt="${file.name}">`
      : type
        ? html`<iframe src="/files/${key}" title="${file.name}"></iframe>`
        : html`<p>${file.name}</p><p><a href="/files/${key}" download>下载后查看</a></p>`
  return c.html(html`<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${file?.name ?? '预览'}</title>
<style>
  body { margin: 0; min-height: 100vh; display: grid; place-content: center; text-align: center; font: 16px sans-serif }
  img { max-width: 100vw; max-height: 100vh }
  iframe { width: 100vw; height: 100vh; border: 0 }
</style>
${content}
</html>`)
})

export type { Attachment }

const attached = registerState(new Map<number, { list: Attachment[]; orgId: number; keeper?: Keeper }>())

/**
 * Attachment list of a document that is being saved. Files of its previous list keep their ids, all others get new ones, so that
 * deleting a file from a copied document does not affect the original.
 */
export function attachments({ orgId }: { orgId: number }, next: Attachment[] | undefined, former: Attachment[] = []) {
  const list = (next ?? []).map((one) => {
    const known = former.some(({ attachmentId }) => attachmentId && attachmentId === one.attachmentId)
    return { ...one, attachmentId: known ? Number(one.attachmentId) : newId() }
  })
  for (const { attachmentId } of list) {
    const keeper = attached.get(attachmentId)?.keeper ?? currentKeeper()
    attached.set(attachmentId, { list, orgId, keeper })
  }
  return list
}

get('/api/public/deleteattach', ({ company, user, body, can }) => {
  const id = Number(body.attachId)
  const entry = attached.get(id)
  if (entry?.orgId !== company.orgId) refuse('附件不存在或已被删除')
  const { userId, rights } = entry.keeper ?? { userId: user.id, rights: [] }
  if (userId !== user.id && !rights.some(can)) refuse('您无权删除该附件')
  // The form may have been opened before the approval. Files of approved documents are removed by saving a change without them.
  if (inApprovedDocument(entry.list)) refuse('单据已审批，不能删除附件')
  const index = entry.list.findIndex(({ attachmentId }) => attachmentId === id)
  if (index >= 0) entry.list.splice(index, 1)
  attached.delete(id)
})
