import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import pxToRem from 'postcss-pxtorem'
import Components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vite'
import { appPackage } from './build/appPackage.ts'
import { chunks } from './build/chunks.ts'
import { firstScreens } from './build/firstScreens.ts'
import { hostScript } from './build/hostScript.ts'
import { LICENCES, notices } from './build/notices.ts'
import { scriptHashes } from './build/scriptHashes.ts'
import { staleStart } from './build/staleStart.ts'
import { vantGlyphs } from './build/vantGlyphs.ts'

const vant = VantResolver()

/** Imports a widget from its own folder. With the library's index, each screen would load the whole library. */
function vantWidget(name: string) {
  const found = vant.resolve(name)
  return found && { ...found, from: found.sideEffects!.replace('/style/index', '') }
}

export default defineConfig(({ mode }) => ({
  base: './',
  envPrefix: 'QUORVEL_',
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  plugins: [
    vue(),
    // Templates can use the widgets of Vant, of the shell and of lists without an import. Each screen loads only those it uses.
    Components({
      dirs: ['src/shell/widgets', 'src/components/list', 'src/components/cells'],
      // Not during tests and builds of the app package: types may be checked at the same time, and would read a half-written
      // file.
      dts: process.env.VITEST || mode === 'app' ? false : 'src/components.d.ts',
      resolvers: [vantWidget],
    }),
    vantGlyphs(),
    hostScript(),
    notices('echarts/NOTICE', 'echarts/licenses/LICENSE-d3'),
    // The app package does not need these, since its files are on the phone.
    mode !== 'app' && [firstScreens(), staleStart(), scriptHashes()],
    mode === 'app' && [appPackage(), notices('core-js/LICENSE', 'systemjs/LICENSE')],
  ],
  css: {
    // Sizes are written for a screen that is 375px wide. 1rem is 50px.
    postcss: { plugins: [pxToRem({ rootValue: 50, propList: ['*'], minPixelValue: 2 })] },
  },
  build: {
    outDir: mode === 'app' ? 'dist-app' : 'dist',
    target: ['chrome87', 'safari14'],
    license: { fileName: LICENCES },
    // Web views without `modulepreload` load modules in the normal way.
    modulePreload: { polyfill: false },
    rolldownOptions: { output: { codeSplitting: chunks() } },
    // Charts are larger, but load only with the first chart. `build/sizes.ts` checks the other files.
    chunkSizeWarningLimit: 700,
  },
}))
