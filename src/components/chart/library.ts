/*
 * Registers the chart types, components and SVG renderer with ECharts on import, so that `draw`
 * can create an empty chart in an element.
 */
import { BarChart, GaugeChart, LineChart, PieChart } from 'echarts/charts'
import { GridComponent, LegendComponent, TooltipComponent } from 'echarts/components'
import { init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

use([BarChart, GaugeChart, LineChart, PieChart, GridComponent, LegendComponent, TooltipComponent, SVGRenderer])

export const draw = (area: HTMLElement) => init(area, undefined, { renderer: 'svg' })
