/*
 * Runs the page around the simulated phone, whose frame holds the app. In `dd` mode, the frame
 * posts calls, the message listener looks them up in `calls`, and the answers go back under the id
 * of the call. In `plus` mode, such calls are ignored, and a runtime object is put into the frame
 * after each load. The controls switch the mode, and the frame gets its address only near the end,
 * when the listeners and controls are set.
 */
import { createRuntime } from './plus.js'
import type { HostAnswer, HostCall } from './protocol'
import { el, sheet, webAddress } from './sheet.js'

type Options = Record<string, unknown>
type Answer = (value?: unknown) => void

const find = <T extends HTMLElement>(selector: string) => document.querySelector<T>(selector)!
const phone = find('#phone')
const frame = find<HTMLIFrameElement>('#app')
const controls = find<HTMLFormElement>('#controls')
const text = (value: unknown) => (value === undefined || value === null ? '' : String(value))

const chosen = (name: string) => (controls.elements.namedItem(name) as RadioNodeList).value

function log(name: string, detail: unknown) {
  const list = find('#calls')
  const json = JSON.stringify(detail) ?? ''
  list.prepend(el('li', { title: json }, el('b', {}, name), json))
  // New calls go to the top, so this drops the oldest ones beyond 50.
  while (list.childElementCount > 50) list.lastElementChild!.remove()
}

/** Shows or hides a button of the title bar, and sets its tap handler. */
function barButton(id: string, show: boolean, onTap: () => void, label?: string) {
  const button = find(id)
  button.hidden = !show
  // Assigning `onclick` replaces the earlier handler, so a repeated call does not make one tap
  // answer twice.
  button.onclick = onTap
  if (label !== undefined) button.textContent = label
}

function resetBar() {
  find('#title').textContent = 'Quorvel'
  for (const id of ['#right', '#icon']) find(id).hidden = true
  find('#sheets').replaceChildren()
}

function showPicture(urls: unknown[], index: number) {
  const src = webAddress(urls[index]) ?? ''
  // The index wraps round: after picture 3 of 3, (2 + 1) % 3 leads back to the first.
  const next = { label: `下一张（${index + 1}/${urls.length}）`, choose: () => showPicture(urls, (index + 1) % urls.length) }
  sheet([el('img', { src, alt: '' })], [...(urls.length > 1 ? [next] : []), { label: '关闭' }], 'full')
}

function choosePictures({ multiple, max }: Options, done: Answer, fail: Answer) {
  const input = el('input', { type: 'file', accept: 'image/*', multiple: !!multiple }) as HTMLInputElement
  // Show a file input here, since browsers only open the file dialog after a tap on the same page, not on the app's frame.
  sheet([el('h2', {}, '上传图片'), input], [
    {
      label: '上传',
      choose: async () => {
        const form = new FormData()
        // A missing, zero or non-numeric `max` allows nine pictures.
        for (const file of [...input.files!].slice(0, Number(max) || 9)) form.append('file', file)
        const response = await fetch('/host/upload', { method: 'POST', body: form })
        if (response.ok) done(await response.json())
        else fail({ errorCode: response.status, errorMessage: await response.text() })
      },
    },
    { label: '取消', choose: () => fail({ errorCode: -1, errorMessage: '用户取消' }) },
  ])
}

interface SavedFile {
  fileId: string
  fileName: string
  url: unknown
}
/**
 * Exists only until this page reloads. Files are never removed, so the length plus one is a unique
 * id.
 */
const savedFiles: SavedFile[] = []

/** The simulated host functions. `done` may be called repeatedly: title bar buttons call it on each tap. */
const calls: Record<string, (options: Options, done: Answer, fail: Answer) => void> = {
  hello(_options, done) {
    resetBar()
    done()
  },
  // Answers only if one of the three fields is missing or empty; otherwise the app gets no reply.
  config({ timeStamp, nonceStr, signature }, _done, fail) {
    if (!timeStamp || !nonceStr || !signature) fail({ errorMessage: '签名参数不完整' })
  },
  setTitle({ title }, done) {
    find('#title').textContent = text(title)
    done()
  },
  setRight({ show, text: label }, done) {
    // A button without a label stays hidden even if `show` is set, and `done` runs at each tap,
    // not now.
    barButton('#right', !!show && !!label, () => done(), text(label))
  },
  setIcon({ showIcon }, done) {
    barButton('#icon', !!showIcon, () => done())
  },
  previewImage({ urls, current }, done) {
    const list = Array.isArray(urls) ? urls : []
    // A `current` that is not in the list gives -1, which is raised to 0, the first picture.
    if (list.length) showPicture(list, Math.max(list.indexOf(current), 0))
    done()
  },
  uploadImage: choosePictures,
  ding({ text: message, users }, done) {
    const people = Array.isArray(users) ? users : []
    sheet([el('h2', {}, 'DING'), el('p', {}, text(message)), el('small', {}, `发给 ${people.length} 人：${people.join('、')}`)])
    done()
  },
  share({ title, content, url, image }, done) {
    const address = webAddress(url)
    sheet(
      [
        el('img', { src: webAddress(image) ?? '', alt: '', className: 'thumb' }),
        el('h2', {}, text(title)),
        el('p', {}, text(content)),
        el('small', {}, text(url)),
      ],
      [{ label: '打开链接', choose: () => address && open(address) }, { label: '关闭' }],
    )
    done()
  },
  saveFile({ url, name, corpId }, done) {
    const file = { fileId: String(savedFiles.length + 1), fileName: text(name), url }
    savedFiles.push(file)
    // "a.tar.gz" gives "gz", while a name without a dot is returned whole.
    const fileType = file.fileName.split('.').pop()
    done({ data: [{ corpId, spaceId: 'demo', fileId: file.fileId, fileName: file.fileName, fileSize: 0, fileType }] })
  },
  previewFile({ fileId }, done, fail) {
    const file = savedFiles.find((one) => one.fileId === fileId)
    if (!file) return fail({ errorMessage: '文件不存在' })
    const src = `/kkfile/onlinePreview?url=${encodeURIComponent(text(file.url))}`
    sheet([el('iframe', { src, title: file.fileName })], undefined, 'full')
    done()
  },
  callMenu({ code, phoneNumber }, done) {
    sheet([el('h2', {}, `${text(code)} ${text(phoneNumber)}`)], [{ label: '普通电话' }, { label: '网络电话' }, { label: '取消' }])
    done()
  },
  disableBounce(_options, done) {
    done()
  },
}

addEventListener('message', ({ source, origin, data }: MessageEvent<HostCall>) => {
  // Accepts calls from the app's frame only, since other windows can post messages here too.
  if (source !== frame.contentWindow || origin !== location.origin || data?.dd !== 'call') return
  if (chosen('host') !== 'dd') return
  // The answer carries the id of the call, so that the app finds the right callbacks, even if a
  // button answers many times.
  const reply = (event: HostAnswer['event']) => (value?: unknown) =>
    frame.contentWindow!.postMessage({ dd: 'answer', id: data.id, event, value } satisfies HostAnswer, origin)
  if (data.name !== 'hello') log(data.name, data.options)
  // A name that is not in `calls` gets no answer.
  calls[data.name]?.(data.options, reply('onSuccess'), reply('onFail'))
})

let runtime: ReturnType<typeof createRuntime> | undefined

frame.addEventListener('load', () => {
  // The old runtime belongs to the document that was just replaced.
  runtime?.close()
  runtime = undefined
  if (chosen('host') !== 'plus') return
  runtime = createRuntime(log)
  Object.assign(frame.contentWindow!, { plus: runtime.plus })
  // `plus` must be in place before this event, since the app may use it as soon as the event
  // arrives.
  frame.contentDocument!.dispatchEvent(new Event('plusready'))
})

const applyHost = () => {
  const standalone = chosen('host') === 'plus'
  find('#bar').hidden = standalone
  find('#message').hidden = !standalone
  find('#status').style.background = ''
  resetBar()
}

controls.addEventListener('change', async ({ target }) => {
  const { name, value } = target as HTMLInputElement
  if (name === 'width') phone.dataset.width = value
  // Must finish before the reload below, or the app could start with the old entry setting.
  if (name === 'entry') await fetch(`/host/entry/${value}`, { method: 'PUT' })
  if (name === 'host') applyHost()
  if (name !== 'width') frame.contentWindow!.location.reload()
})

find('#message').addEventListener('submit', (event) => {
  event.preventDefault()
  const payload = find<HTMLInputElement>('#link').value
  const notice = find('#push')
  notice.textContent = `Quorvel：您有一条新消息 ${payload}`
  notice.hidden = false
  // The tap uses the payload read at submission, even if the field has changed since.
  notice.onclick = () => {
    notice.hidden = true
    runtime?.push(payload)
  }
})

find('#back').onclick = () => frame.contentWindow!.history.back()

const showTime = () => {
  find('#clock').textContent = new Date().toTimeString().slice(0, 5)
}
// The interval first fires after ten seconds, so the clock needs this first call.
showTime()
setInterval(showTime, 10_000)

// The server keeps this setting across reloads of the page, so the control follows it.
controls.querySelector<HTMLInputElement>(`[value=${await (await fetch('/host/entry')).text()}]`)!.checked = true
phone.dataset.width = chosen('width')
applyHost()
// Load the app only now, so that this page does not miss its first call.
frame.src = `/${location.search}${location.hash}`
// Reload if the user changes the hash in the address bar, so that the simulated phone opens it.
addEventListener('hashchange', () => location.reload())
