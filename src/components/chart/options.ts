import type { EChartsOption } from 'echarts'
import { ref } from 'vue'
import { amountOf, moneyFormat, moneyFormatNice } from '@/shell/format'

export type ChartOption = EChartsOption

/** Whether all amounts are zero: axes and rings without any would tell a wrong story. A dial shows its zero. */
export const isBlank = ({ series }: ChartOption) =>
  [series ?? []].flat().every(({ type, data }) =>
    type !== 'gauge' && [data ?? []].flat().every((item) => !amountOf((item as { value?: unknown } | null)?.value ?? item)))

const scale = ref(innerWidth / 375)
addEventListener('resize', () => (scale.value = innerWidth / 375))

/** Drawings grow with the screen like everything else: sizes are written for one 375 wide. */
export const px = (size: number) => size * scale.value

const colours: Record<string, string> = {}

/** A colour of the theme. It is looked up once: each time the browser would have to finish the styles of the whole page. */
export const themed = (name: string) =>
  (colours[name] ||= getComputedStyle(document.documentElement).getPropertyValue(name).trim())
/** On the smallest screens texts stay readable. */
export const label = (size = 11) => ({ color: themed('--ink-second'), fontSize: Math.max(px(size), 10) })

interface Size {
  contentSize: [width: number, height: number]
  viewSize: [width: number, height: number]
}

/** Beside the finger, within what is seen of a chart that may be wider than the screen. */
function position([x, y]: number[], _shown: unknown, box: unknown, _touched: unknown, { contentSize, viewSize }: Size) {
  const { scrollLeft, clientWidth } = (box as HTMLElement).closest('.chart')!
  const left = Math.min(x + px(12), scrollLeft + clientWidth - contentSize[0])
  return [Math.max(left, scrollLeft), Math.max(Math.min(y, viewSize[1] - contentSize[1]), 0)]
}

/** What a touch shows: names as text, amounts in full. */
export const tooltip = () => ({
  position,
  padding: [px(6), px(10)],
  // Long names take several lines, so that it stays within the card.
  extraCssText: `max-width: ${px(240)}px; white-space: normal; overflow-wrap: break-word`,
  textStyle: { color: themed('--ink'), fontSize: px(12) },
  valueFormatter: moneyFormat,
})

/** Most words have two characters: 业务招待费 breaks after the second, 欧阳明远 too. */
function broken(name: string[]): string[] {
  if (name.length <= 3) return [name.join('')]
  const cut = 2 * Math.round(name.length / 4)
  return [...broken(name.slice(0, cut)), ...broken(name.slice(cut))]
}

/** Names of more than three characters take several lines; a touch on the chart shows the very long ones whole. */
export function inLines(name: string) {
  const [, year, month] = /^(\d+年)(\d+月)$/.exec(name) ?? []
  const lines = year ? [year, month] : broken([...name])
  return lines.length > 4 ? `${lines.slice(0, 4).join('\n')}…` : lines.join('\n')
}

/** Names of people stand side by side while there is room; else the surname has a line of its own. */
const inNarrowLines = (name: string) => (name.length === 3 ? `${name[0]}\n${name.slice(1)}` : inLines(name))

/** 12345 gives 1万, 2500 gives 2,500. */
export function wholeMoney(value: number) {
  const [unit, sign] = Math.abs(value) < 9999 ? [1, ''] : [10000, '万']
  return `${moneyFormat(Math.round(value / unit)).slice(0, -3)}${sign}`
}

interface PlotSeries {
  name: string
  /** One amount for each category; a missing list draws nothing. */
  values?: unknown[] | null
  colour: string
  /** Series of the same stack stand on top of each other. */
  stack?: string
}

export interface Plot {
  categories: string[]
  series: PlotSeries[]
  line?: boolean
  /** Categories from top to bottom, bars to the right. */
  lying?: boolean
  /** Labels are turned instead of broken into lines. */
  turned?: boolean
  /** Labels are short enough to stand as they are. */
  short?: boolean
  barWidth?: number
  /** The names of the series, in the order of the legend. */
  legend?: string[]
}

/** Bars, or a line, over names or months. */
export function plot({ categories, series, line, lying, turned, short, barWidth = 20, legend }: Plot): ChartOption {
  const lineStyle = { color: themed('--line') }
  // The columns take about two thirds of the screen's width.
  const crowded = !lying && 3 * label().fontSize + 2 > (innerWidth * 2) / 3 / categories.length
  const formatter = crowded ? inNarrowLines : inLines
  const names = {
    type: 'category' as const,
    data: categories,
    inverse: lying,
    boundaryGap: !line,
    axisTick: { show: false },
    axisLine: { lineStyle },
    axisLabel: { ...label(), interval: 0, ...(turned ? { rotate: 40 } : !short && { formatter }) },
  }
  const highest = Math.max(...series.flatMap(({ values }) => (values ?? []).map((value) => Math.abs(amountOf(value)))))
  const amounts = {
    type: 'value' as const,
    splitNumber: 4,
    // Ticks between two whole units would carry the label of a neighbour.
    minInterval: !lying ? undefined : highest < 9999 ? 1 : 10000,
    axisLabel: { ...label(10), hideOverlap: true, formatter: lying ? wholeMoney : moneyFormatNice },
    splitLine: { lineStyle },
  }
  return {
    tooltip: { ...tooltip(), trigger: 'axis', axisPointer: { type: line ? 'line' : 'shadow' } },
    legend: legend && { data: legend, top: 0, right: 0, itemWidth: px(10), itemHeight: px(10), textStyle: label() },
    grid: { top: px(legend ? 32 : 12), right: px(line ? 16 : 8), bottom: px(4), left: px(4), outerBoundsMode: 'same' },
    xAxis: lying ? amounts : names,
    yAxis: lying ? names : amounts,
    series: series.map(({ name, values, colour, stack }) => ({
      type: line ? ('line' as const) : ('bar' as const),
      name,
      stack,
      data: (values ?? []).map(amountOf),
      itemStyle: { color: colour },
      barMaxWidth: px(barWidth),
    })),
  }
}

export interface Slice {
  name: string
  value: unknown
  colour?: string
}

interface Pie {
  /** Of the drawing's shorter side; with two, a ring between them. */
  radius?: string | [inner: string, outer: string]
  /** Slices of one width: the longer, the more. */
  rose?: boolean
  labelled?: boolean
  /** Between the slices. */
  gap?: number
}

/** Slices of a whole. */
export function pie(slices: Slice[], { radius = '60%', rose, labelled = true, gap = 1 }: Pie = {}): ChartOption {
  return {
    color: ['#5b8ff9', '#5ad8a6', '#f6bd16', '#f08b8b', '#8b7be8', '#a3b1bf', '#6dc8ec'],
    series: {
      type: 'pie' as const,
      radius,
      roseType: rose ? ('area' as const) : undefined,
      data: slices.map(({ name, value, colour }) => {
        const named = labelled && amountOf(value) !== 0
        return { name, value: amountOf(value), itemStyle: { color: colour }, label: { show: named }, labelLine: { show: named } }
      }),
      itemStyle: { borderColor: themed('--paper'), borderWidth: px(gap) },
      label: {
        ...label(),
        formatter: ({ name }: { name: string }) => inLines(name),
        alignTo: 'edge' as const,
        edgeDistance: 0,
        overflow: 'none' as const,
      },
      labelLine: { length: px(6), length2: px(4) },
    },
  }
}
