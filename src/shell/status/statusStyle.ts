/*
 * Maps a state to a class name and a tone, and a distribution of recipients to the segments of a
 * bar. Each segment takes its style from the same lookup as a single state, so both look alike.
 */
import type { Tone } from '@/ui/theme/tone'

export interface StatusStyle {
  /** Kept for the zubs' own style sheets. */
  className?: string
  tone: Tone
}

const pending: StatusStyle = { className: 'status--pending', tone: 'danger' }
const open: StatusStyle = { className: 'status--open', tone: 'warning' }
const inProcess: StatusStyle = { className: 'status--process', tone: 'info' }
const done: StatusStyle = { className: 'status--done', tone: 'success' }

/**
 * In a `Map`, a state such as `constructor` finds nothing, where a plain object would return an
 * inherited member. `undefined` is allowed as a key so that optional arguments can be looked up
 * directly.
 */
const byState = new Map<string | undefined, StatusStyle>([
  ['pending', pending],
  ['inEvaluation', { className: 'status--eval', tone: 'special' }],
  ['inDispatch', { className: 'status--distribute', tone: 'special' }],
  ['inProgress', open],
  ['inProcess', inProcess],
  ['expired', { className: 'status--exp', tone: 'danger' }],
  ['done', done],
  ['multi', { className: 'status--multi', tone: 'neutral' }],
  ['discarded', { className: 'status--discarded', tone: 'neutral' }],
])

const byStateClass = new Map<string | undefined, StatusStyle>([
  ['label-pending', pending],
  ['label-info', { className: 'status--later', tone: 'neutral' }],
  ['label-warning', open],
  ['label-process', inProcess],
  ['label-success', done],
])

export function statusStyle(state?: string, stateClass?: string): StatusStyle {
  // The state comes first: `expired` with `label-info` gives `status--exp`. If neither is known,
  // the style is neutral and has no class.
  return byState.get(state) ?? byStateClass.get(stateClass) ?? { tone: 'neutral' }
}

/** How many recipients are in each state. */
export type Distribution = Readonly<Record<string, number>>

export function statusSegments(distribution: Distribution) {
  // With the zero counts gone, an empty distribution gives an empty list, and the division by
  // `sum` below is not reached.
  const counted = Object.entries(distribution).filter(([, count]) => count > 0)
  const sum = counted.reduce((total, [, count]) => total + count, 0)
  return counted.map(([state, count]) => ({
    ...statusStyle(state),
    state,
    count,
    percent: (count / sum) * 100,
  }))
}
