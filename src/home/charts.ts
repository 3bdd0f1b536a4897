import { label, pie, px, themed, tooltip, type ChartOption, type Slice } from '@/components/chart/options'
import { amountOf, moneyFormat, moneyFormatNice } from '@/shell/format'
import type { ErBoard } from './records'

export const GREEN = '#47ce51'
export const ORANGE = '#faba54'
export const BLUE = '#1d9df7'
export const ROSE = '#f8a0a4'
export const MINT = '#84d8ae'

/** Gauge from 0 to 100 percent. */
export function dial(percent: number): ChartOption {
  return {
    series: {
      type: 'gauge' as const,
      startAngle: 200,
      endAngle: -20,
      radius: '74%',
      center: ['50%', '56%'],
      axisLine: {
        lineStyle: { width: px(10), color: [[0.2, '#f08b8b'], [0.8, '#5b8ff9'], [1, GREEN]] },
      },
      axisTick: { show: false },
      splitLine: { length: px(4), distance: px(-10), lineStyle: { width: 1, color: themed('--paper') } },
      axisLabel: { ...label(9), distance: px(-22), formatter: '{value}%' },
      pointer: { width: px(4), length: '60%', itemStyle: { color: 'auto' } },
      detail: { show: false },
      data: [{ value: percent }],
    },
  }
}

/** Half-circle gauge of 18 months, filled up to the month `end`. */
export function monthArc(end: number, colour: string): ChartOption {
  return {
    series: {
      type: 'gauge' as const,
      startAngle: 180,
      endAngle: 0,
      min: 0,
      max: 18,
      splitNumber: 3,
      radius: '118%',
      center: ['50%', '84%'],
      axisLine: { lineStyle: { width: px(4), color: [[1, themed('--line')]] } },
      progress: { show: true, width: px(4), itemStyle: { color: colour } },
      axisTick: { splitNumber: 6, distance: px(2), length: px(4) },
      splitLine: { distance: px(2), length: px(8), lineStyle: { width: 1 } },
      axisLabel: { ...label(), distance: px(-36), formatter: '{value}月' },
      pointer: { show: false },
      detail: { show: false },
      data: [{ value: end }],
    },
  }
}

/** Rounds up to a readable end of an axis: 1, 2, 3, 5 or 10 times a power of ten. */
function axisEnd(amount: number) {
  const unit = 10 ** Math.floor(Math.log10(amount || 1))
  return unit * ([1, 2, 3, 5].find((step) => step * unit >= amount) ?? 10)
}

/** Bar chart with stock-in amounts above the axis and stock-out amounts below it, on the same scale. */
export function upAndDown(months: string[], up: unknown[], down: unknown[]): ChartOption {
  const top = axisEnd(Math.max(0, ...[...up, ...down].map(amountOf)))
  const columns = (name: string, values: number[], colour: string) => ({
    type: 'bar' as const,
    name,
    data: values,
    itemStyle: { color: colour },
    barMaxWidth: px(17),
    barGap: '-100%',
  })
  return {
    tooltip: {
      ...tooltip(),
      trigger: 'axis',
      axisPointer: { type: 'shadow' },
      valueFormatter: (value) => moneyFormat(Math.abs(Number(value))),
    },
    grid: { top: px(12), right: px(8), bottom: px(4), left: px(4), outerBoundsMode: 'same' },
    xAxis: {
      type: 'category',
      data: months,
      axisTick: { show: false },
      axisLine: { onZero: false, lineStyle: { color: themed('--line') } },
      axisLabel: { ...label(), interval: 0 },
    },
    yAxis: {
      type: 'value',
      min: -top,
      max: top,
      interval: top / 2,
      axisLabel: { ...label(10), formatter: (value: number) => moneyFormatNice(Math.abs(value)) },
      splitLine: { lineStyle: { color: themed('--line') } },
    },
    series: [
      columns('入库金额', up.map(amountOf), ROSE),
      columns('出库金额', down.map((value) => -amountOf(value)), MINT),
    ],
  }
}

/** Ring chart without labels: a tooltip shows the names, above and left of the finger so that it is not hidden. */
export function ring(slices: Slice[]): ChartOption {
  return {
    ...pie(slices, { radius: ['40%', '70%'], labelled: false, gap: 6 }),
    tooltip: {
      ...tooltip(),
      position: ([x, y], _params, _box, _area, { contentSize: [width, height] }) => [
        x < width ? px(5) : x - width,
        y < height ? px(5) : y - height,
      ],
    },
  }
}

/** Tooltip with the name of a slice, its amount and its percentage. */
export const typeTooltip = () => ({
  ...tooltip(),
  renderMode: 'richText' as const,
  formatter: '{b}\n{c}（{d}%）',
})

/** "21年03月" gives "3月". */
export const monthName = (label: string) => `${Number(label.slice(3, 5))}月`

const NAMED_TYPES = 5

/** One slice for each of the first five types of spending, and one for all others. */
export function spendingSlices({ typeList, typeAmountList }: ErBoard): Slice[] {
  if (!typeAmountList?.length) return []
  const cents = typeAmountList.map((amount) => Math.round(amountOf(amount) * 100))
  const others = cents.slice(NAMED_TYPES).reduce((sum, amount) => sum + amount, 0)
  return [
    ...typeAmountList.slice(0, NAMED_TYPES).map((value, index) => ({ name: typeList?.[index] ?? '', value })),
    { name: '其他', value: others / 100 },
  ]
}
