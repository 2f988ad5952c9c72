import { h, type FunctionalComponent } from 'vue'
import { RouterLink, type RouteLocationRaw } from 'vue-router'

interface Props {
  to?: RouteLocationRaw
  type?: 'button' | 'submit'
  disabled?: boolean
}

/**
 * The unstyled base of everything that is tapped: a link when it has `to`, else a button. It is in every row of a
 * list, and as a function has no state to set up.
 */
export const PressTarget: FunctionalComponent<Props> = ({ to, type = 'button', disabled }, { slots }) =>
  to && !disabled ? h(RouterLink, { to }, slots) : h('button', { type, disabled }, slots.default?.())
PressTarget.props = { to: null, type: null, disabled: Boolean }
