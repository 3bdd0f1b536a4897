// Simulates the script of the host app. It runs in the frame of the app and sends each call to the host page, which responds.
// Without the host page there are no responses, as with the real script in a plain browser.
{
  type Options = Record<string, unknown>
  type HostCall = import('./protocol').HostCall
  type HostAnswer = import('./protocol').HostAnswer

  const { origin } = location
  const pending = new Map<number, Options>()
  const waiting: (() => void)[] = []
  const onError: ((error: unknown) => void)[] = []
  let ready = false
  let last = 0

  const send = (name: string, options: Options = {}) => {
    const call: HostCall = { dd: 'call', id: ++last, name, options: JSON.parse(JSON.stringify(options)) }
    pending.set(call.id, options)
    if (parent !== window) parent.postMessage(call, origin)
  }
  const operation = (name: string) => (options?: Options) => send(name, options)

  addEventListener('message', ({ source, origin: from, data }: MessageEvent<HostAnswer>) => {
    if (source !== parent || from !== origin || data?.dd !== 'answer') return
    const callback = pending.get(data.id)?.[data.event]
    if (typeof callback === 'function') callback(data.value)
  })

  Object.assign(window, {
    dd: {
      ready: (run: () => void) => {
        if (ready) run()
        else waiting.push(run)
      },
      config: (options: Options) =>
        send('config', { ...options, onFail: (error: unknown) => onError.forEach((run) => run(error)) }),
      error: (run: (error: unknown) => void) => void onError.push(run),
      biz: {
        navigation: {
          setTitle: operation('setTitle'),
          setRight: operation('setRight'),
          setIcon: operation('setIcon'),
        },
        util: {
          previewImage: operation('previewImage'),
          uploadImage: operation('uploadImage'),
          share: operation('share'),
        },
        ding: { create: operation('ding') },
        cspace: { saveFile: operation('saveFile'), preview: operation('previewFile') },
        telephone: { showCallMenu: operation('callMenu') },
      },
      ui: { webViewBounce: { disable: operation('disableBounce') } },
    },
  })

  send('hello', {
    onSuccess: () => {
      ready = true
      for (const run of waiting.splice(0)) run()
    },
  })
}
