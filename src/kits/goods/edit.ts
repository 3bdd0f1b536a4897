import { openCover } from '@/shell/covers'
import { lazy } from '@/shell/lazy'
import type { GoodsLine, GoodsSettings } from './settings'

const GoodsEditor = lazy(() => import('./GoodsEditor.vue'))

const blank: GoodsLine = { serviceId: 0, serviceName: '', quantity: undefined, price: 0, amount: 0 }

/** Edits a copy of a line, or a new one. Lists do it by themselves; this is for a document of one line. */
export const editGoods = <Line extends GoodsLine>(line: Line | undefined, settings: GoodsSettings<Line>) =>
  openCover(
    GoodsEditor, { line: line ?? blank, settings: settings as GoodsSettings }, settings.title,
  ) as Promise<Line | undefined>
