/** Text or an element for each child; text is never read as markup. */
export function el(tag: string, fields: object = {}, ...children: (Node | string)[]) {
  const node = Object.assign(document.createElement(tag), fields)
  node.append(...children)
  return node
}

interface Choice {
  label: string
  choose?: () => void
}

/** Shows something over the app, with what one can do about it, and gives a way to close it again. */
export function sheet(content: Node[], choices: Choice[] = [{ label: '关闭' }], className = '') {
  const close = () => cover.remove()
  const buttons = choices.map(({ label, choose }) =>
    el('button', { type: 'button', onclick: () => { close(); choose?.() } }, label),
  )
  const cover = el('div', { className: `sheet ${className}` }, el('div', {}, ...content, ...buttons))
  document.querySelector('#sheets')!.append(cover)
  return close
}

/** An address from the app, where it is one that may be shown. */
export function webAddress(text: unknown) {
  try {
    const { protocol, href } = new URL(String(text), location.href)
    return /^https?:$/.test(protocol) ? href : undefined
  } catch {
    return undefined
  }
}
