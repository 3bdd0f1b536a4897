import { label, pie, px, themed, tooltip, type ChartOption, type Slice } from '@/components/chart/options'
import { amountOf, moneyFormat, moneyFormatNice } from '@/shell/format'
import type { ErBoard } from './records'

export const GREEN = '#47ce51'
export const ORANGE = '#faba54'
export const BLUE = '#1d9df7'
export const ROSE = '#f8a0a4'
export const MINT = '#84d8ae'

/** A dial from 0 to 100 percent, open at the bottom. */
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

/** A half circle of 18 months with an arc up to one of them. */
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

/** The next amount that reads well on a scale. */
function tidy(amount: number) {
  const unit = 10 ** Math.floor(Math.log10(amount || 1))
  return unit * ([1, 2, 3, 5].find((step) => step * unit >= amount) ?? 10)
}

/** Columns up for what came in and down for what went out, on one scale. */
export function upAndDown(months: string[], up: unknown[], down: unknown[]): ChartOption {
  const top = tidy(Math.max(0, ...[...up, ...down].map(amountOf)))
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

/** Two slices without labels: a touch names them, above the finger. */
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

/** Names a type, its amount and its share. */
export const typeTooltip = () => ({
  ...tooltip(),
  renderMode: 'richText' as const,
  formatter: '{b}\n{c}（{d}%）',
})

/** "21年03月" gives "3月". */
export const monthName = (label: string) => `${Number(label.slice(3, 5))}月`

const NAMED_TYPES = 5

/** The first types of spending by name, all others together. */
export function spendingSlices({ typeList, typeAmountList }: ErBoard): Slice[] {
  if (!typeAmountList?.length) return []
  const cents = typeAmountList.map((amount) => Math.round(amountOf(amount) * 100))
  const others = cents.slice(NAMED_TYPES).reduce((sum, amount) => sum + amount, 0)
  return [
    ...typeAmountList.slice(0, NAMED_TYPES).map((value, index) => ({ name: typeList?.[index] ?? '', value })),
    { name: '其他', value: others / 100 },
  ]
}
