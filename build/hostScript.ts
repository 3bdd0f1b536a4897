import type { Plugin } from 'vite'

/** Adds the host's script to the page if a setting names it. It loads asynchronously: the app never waits for it. */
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
