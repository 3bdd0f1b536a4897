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

/** Straight from a widget's own folder: the library's index would tie every screen to all of it. */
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
    // Vant's widgets, our own kit and the pieces of lists are there in every template; a screen loads those it uses.
    Components({
      dirs: ['src/shell/widgets', 'src/components/list', 'src/components/cells'],
      // Tests run beside the check of types, and one of them builds the app package: a list of widgets that is being written
      // would fail it.
      dts: process.env.VITEST || mode === 'app' ? false : 'src/components.d.ts',
      resolvers: [vantWidget],
    }),
    vantGlyphs(),
    hostScript(),
    notices('echarts/NOTICE', 'echarts/licenses/LICENSE-d3'),
    // The app package has its files on the phone.
    mode !== 'app' && [firstScreens(), staleStart(), scriptHashes()],
    mode === 'app' && [appPackage(), notices('core-js/LICENSE', 'systemjs/LICENSE')],
  ],
  css: {
    // Sizes are written for a screen 375 wide; one rem is 50 of them.
    postcss: { plugins: [pxToRem({ rootValue: 50, propList: ['*'], minPixelValue: 2 })] },
  },
  build: {
    outDir: mode === 'app' ? 'dist-app' : 'dist',
    target: ['chrome87', 'safari14'],
    license: { fileName: LICENCES },
    // Web views that know no such links take plain ones.
    modulePreload: { polyfill: false },
    rolldownOptions: { output: { codeSplitting: chunks() } },
    // Charts are heavier, and come when the first one shows. `build/sizes.ts` watches the rest.
    chunkSizeWarningLimit: 700,
  },
}))
