import type { Plugin } from 'vite'

/** Has the page load the host's script, where a setting names it. The app never waits for it. */
export function hostScript(): Plugin {
  let address: string | undefined
  return {
    name: 'host-script',
    configResolved: ({ env }) => {
      address = env.QUORVEL_DD_SCRIPT
    },
    transformIndexHtml: () => (address ? [{ tag: 'script', attrs: { async: true, src: address }, injectTo: 'head' }] : []),
  }
}
