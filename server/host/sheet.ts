/** Creates an element. Strings are added as text, never as HTML. */
export function el(tag: string, fields: object = {}, ...children: (Node | string)[]) {
  const node = Object.assign(document.createElement(tag), fields)
  node.append(...children)
  return node
}

interface Choice {
  label: string
  choose?: () => void
}

/** Shows a sheet with buttons over the app. Returns a function that closes it. */
export function sheet(content: Node[], choices: Choice[] = [{ label: '关闭' }], className = '') {
  const close = () => cover.remove()
  const buttons = choices.map(({ label, choose }) =>
    el('button', { type: 'button', onclick: () => { close(); choose?.() } }, label),
  )
  const cover = el('div', { className: `sheet ${className}` }, el('div', {}, ...content, ...buttons))
  document.querySelector('#sheets')!.append(cover)
  return close
}

/** Returns the absolute URL of an address from the app, or undefined if it is not http(s). */
export function webAddress(text: unknown) {
  try {
    const { protocol, href } = new URL(String(text), location.href)
    return /^https?:$/.test(protocol) ? href : undefined
  } catch {
    return undefined
  }
}
