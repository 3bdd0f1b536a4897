import legacy from '@vitejs/plugin-legacy'
import type { Plugin } from 'vite'
import project from '../package.json' with { type: 'json' }
import { addressSettings } from '../src/shell/addressSettings.ts'

/** The `manifest.json` for the HTML5+ runtime. */
const manifest = (id: string) => ({
  id,
  name: 'Quorvel',
  version: { name: project.version, code: 110 },
  launch_path: 'index.html',
  screenOrientation: ['portrait-primary'],
  fullscreen: false,
  permissions: Object.fromEntries(
    [
      'Accelerometer', 'Audio', 'Cache', 'Camera', 'Console', 'Device', 'Downloader', 'Events', 'File', 'Gallery',
      'Invocation', 'Orientation', 'Proximity', 'Storage', 'Uploader', 'Runtime', 'XMLHttpRequest', 'Zip', 'Barcode',
      'Webview', 'NativeUI', 'Navigator', 'NativeObj', 'Push',
    ].map((name) => [name, {}]),
  ),
  plus: {
    statusbar: { background: '#26a2ff' },
    splashscreen: { autoclose: true, delay: 2, waiting: false },
    popGesture: 'none',
    runmode: 'normal',
  },
})

/**
 * Builds the package for the HTML5+ runtime. The app then runs from local files, from which browsers load neither module scripts
 * nor elements with `crossorigin`. So the legacy plugin creates classic scripts, still one for each screen.
 */
export function appPackage(): Plugin[] {
  let appId = ''
  const packaging: Plugin = {
    name: 'app-package',
    configResolved({ env }) {
      // The package has no server of its own that could answer relative requests.
      if (!/^https?:\/\//.test(env.QUORVEL_API_ORIGIN ?? '')) {
        throw new Error('The app package needs the address of the business server: set QUORVEL_API_ORIGIN.')
      }
      const relative = addressSettings.map((name) => `QUORVEL_${name}`).filter((name) => env[name] && !URL.canParse(env[name]))
      if (relative.length) throw new Error(`The app package needs whole addresses, with https://, in ${relative.join(', ')}.`)
      appId = env.QUORVEL_APP_ID ?? ''
    },
    transformIndexHtml: { order: 'post', handler: (html) => html.replace(/ crossorigin/g, '') },
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'manifest.json', source: JSON.stringify(manifest(appId), null, 2) })
    },
  }
  return [...legacy({ targets: ['chrome >= 87', 'ios_saf >= 14'], renderModernChunks: false }), packaging]
}
