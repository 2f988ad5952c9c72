import { mark } from '@/i18n/lang'

/** Mind the crossing of keys and texts: `inProgress` reads "Open", `inProcess` reads "In progress". */
const states = {
  done: { name: mark('Done', 'tasks'), value: 'done', color: '#5cb85c' },
  inDispatch: { name: mark('To distribute', 'tasks'), value: 'inDispatch', color: '#5bc0de' },
  inEvaluation: { name: mark('In evaluation', 'tasks'), value: 'inEvaluation', color: '#5bc0de' },
  inProcess: { name: mark('In progress', 'tasks'), value: 'inProcess', color: '#43b0b0' },
  inProgress: { name: mark('Open', 'tasks'), value: 'inProgress', color: '#f0ad4e' },
  pending: { name: mark('Not accepted', 'tasks'), value: 'pending', color: '#9999bb' },
  discarded: { name: mark('Discarded', 'tasks'), value: 'discarded', color: '#FF6666' },
} as const

export type StateKey = keyof typeof states

const taskStates: StateKey[] = ['done', 'pending', 'inProgress', 'inProcess', 'inEvaluation', 'discarded']

const statesByType = new Map<string, StateKey[]>([
  ['repair', ['inDispatch', ...taskStates]],
  ['guestRequest', ['inDispatch', ...taskStates]],
  ['tasks', taskStates],
  ['complaints', ['done', 'inProgress', 'inProcess', 'inEvaluation']],
])

/** The states of tasks and their kin. A `name` is a key of the category "tasks". */
export const statesService = {
  states,
  getStateListByType: (type: string) => (statesByType.get(type) ?? []).map((key) => states[key]),
}
