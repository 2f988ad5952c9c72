import type { IconNode } from 'lucide'
import { h, type FunctionalComponent } from 'vue'

interface Props {
  icon: IconNode
  size?: number
  /** Without one the icon is decoration and hidden from screen readers. */
  label?: string
}

/** A list shows a hundred icons, so an icon is plain data, drawn by a component that has no state to set up. */
export const AppIcon: FunctionalComponent<Props> = ({ icon, size = 20, label }) =>
  h(
    'svg',
    {
      class: 'app-icon',
      viewBox: '0 0 24 24',
      width: size,
      height: size,
      'stroke-width': size > 28 ? 1.5 : 1.9,
      ...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': 'true' }),
    },
    icon.map(([tag, attributes]) => h(tag, attributes)),
  )
AppIcon.props = ['icon', 'size', 'label']
