import { openCover } from '@/shell/covers'
import { lazy } from '@/shell/lazy'
import type { GoodsLine, GoodsSettings } from './settings'

const GoodsEditor = lazy(() => import('./GoodsEditor.vue'))

const blank: GoodsLine = { serviceId: 0, serviceName: '', quantity: undefined, price: 0, amount: 0 }

/** Opens the editor for a copy of the line, or for a new one. Only documents without `GoodsLines` need to call this. */
export const editGoods = <Line extends GoodsLine>(line: Line | undefined, settings: GoodsSettings<Line>) =>
  openCover(
    GoodsEditor, { line: line ?? blank, settings: settings as GoodsSettings }, settings.title,
  ) as Promise<Line | undefined>
