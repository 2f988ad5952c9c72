// Loaded on demand by `useChart`: nothing else may import this file, or the library joins the start-up bundle.
import {
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  DoughnutController,
  LinearScale,
  LineController,
  LineElement,
  PieController,
  PointElement,
  Tooltip,
} from 'chart.js'

Chart.register(DoughnutController, PieController, BarController, LineController)
Chart.register(ArcElement, BarElement, LineElement, PointElement, CategoryScale, LinearScale, Tooltip)
const page = getComputedStyle(document.body)
Chart.defaults.font.family = page.fontFamily
Chart.defaults.color = page.getPropertyValue('--color-text-muted')
Chart.defaults.borderColor = page.getPropertyValue('--color-border')

export { Chart }
export { valueLabels } from './valueLabels'
