import type { EChartsOption } from 'echarts'
import { ref } from 'vue'
import { amountOf, moneyFormat, moneyFormatNice } from '@/shell/format'

export type ChartOption = EChartsOption

/** True if all amounts are zero: empty axes or rings would be misleading. A gauge does show its zero. */
export const isBlank = ({ series }: ChartOption) =>
  [series ?? []].flat().every(({ type, data }) =>
    type !== 'gauge' && [data ?? []].flat().every((item) => !amountOf((item as { value?: unknown } | null)?.value ?? item)))

const scale = ref(innerWidth / 375)
addEventListener('resize', () => (scale.value = innerWidth / 375))

/** Scales a size with the screen, like all sizes in the app. `size` is for a screen 375 px wide. */
export const px = (size: number) => size * scale.value

const colours: Record<string, string> = {}

/** A colour of the theme. Cached, since each lookup makes the browser recalculate the styles of the whole page. */
export const themed = (name: string) =>
  (colours[name] ||= getComputedStyle(document.documentElement).getPropertyValue(name).trim())
/** The style of labels: at least 10 px, to stay readable on small screens. */
export const label = (size = 11) => ({ color: themed('--ink-second'), fontSize: Math.max(px(size), 10) })

interface Size {
  contentSize: [width: number, height: number]
  viewSize: [width: number, height: number]
}

/** Puts the tooltip beside the finger, within the visible part of a chart that may be wider than the screen. */
function position([x, y]: number[], _shown: unknown, box: unknown, _touched: unknown, { contentSize, viewSize }: Size) {
  const { scrollLeft, clientWidth } = (box as HTMLElement).closest('.chart')!
  const left = Math.min(x + px(12), scrollLeft + clientWidth - contentSize[0])
  return [Math.max(left, scrollLeft), Math.max(Math.min(y, viewSize[1] - contentSize[1]), 0)]
}

/** The tooltip that a touch opens, with full names and amounts. */
export const tooltip = () => ({
  position,
  padding: [px(6), px(10)],
  // Wrap long names, so that the tooltip fits into the card.
  extraCssText: `max-width: ${px(240)}px; white-space: normal; overflow-wrap: break-word`,
  textStyle: { color: themed('--ink'), fontSize: px(12) },
  valueFormatter: moneyFormat,
})

/** Splits a name into lines of two or three characters. Most words have two, so 业务招待费 breaks after the second character. */
function splitName(name: string[]): string[] {
  if (name.length <= 3) return [name.join('')]
  const cut = 2 * Math.round(name.length / 4)
  return [...splitName(name.slice(0, cut)), ...splitName(name.slice(cut))]
}

/** Breaks names of more than three characters into lines. After four lines they are cut off; the tooltip shows them in full. */
export function inLines(name: string) {
  const [, year, month] = /^(\d+年)(\d+月)$/.exec(name) ?? []
  const lines = year ? [year, month] : splitName([...name])
  return lines.length > 4 ? `${lines.slice(0, 4).join('\n')}…` : lines.join('\n')
}

/** For narrow columns: names of three characters break after the first character, the surname of most people. */
const inNarrowLines = (name: string) => (name.length === 3 ? `${name[0]}\n${name.slice(1)}` : inLines(name))

/** Rounds to whole 万 or yuan: 12345 gives 1万, 2500 gives 2,500. */
export function wholeMoney(value: number) {
  const [unit, sign] = Math.abs(value) < 9999 ? [1, ''] : [10000, '万']
  return `${moneyFormat(Math.round(value / unit)).slice(0, -3)}${sign}`
}

interface PlotSeries {
  name: string
  /** One amount for each category. Without it, nothing is drawn. */
  values?: unknown[] | null
  colour: string
  /** Series with the same value are stacked. */
  stack?: string
}

export interface Plot {
  categories: string[]
  series: PlotSeries[]
  line?: boolean
  /** Draws horizontal bars. */
  lying?: boolean
  /** Rotates the labels instead of breaking them into lines. */
  turned?: boolean
  /** Keeps each label on one line. */
  short?: boolean
  barWidth?: number
  /** Shows a legend with these series names, in this order. */
  legend?: string[]
}

/** A bar chart or, with `line`, a line chart. */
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
    // Ticks between two whole units would repeat a label, since labels are rounded.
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
  /** In per cent of the chart's shorter side. Two values draw a ring. */
  radius?: string | [inner: string, outer: string]
  /** All slices have the same angle, and larger values a longer radius. */
  rose?: boolean
  labelled?: boolean
  /** Width of the gap between the slices. */
  gap?: number
}

/** A pie chart or, with two radii, a ring. */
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
