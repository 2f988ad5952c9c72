import { mark } from '@/i18n/lang'

/** Mind the crossing of keys and texts: `inProgress` reads "Open", `inProcess` reads "In progress". */
const states = {
  done: { name: mark('Done', 'tasks'), value: 'done' },
  inDispatch: { name: mark('To distribute', 'tasks'), value: 'inDispatch' },
  inEvaluation: { name: mark('In evaluation', 'tasks'), value: 'inEvaluation' },
  inProcess: { name: mark('In progress', 'tasks'), value: 'inProcess' },
  inProgress: { name: mark('Open', 'tasks'), value: 'inProgress' },
  pending: { name: mark('Not accepted', 'tasks'), value: 'pending' },
  discarded: { name: mark('Discarded', 'tasks'), value: 'discarded' },
} as const

type StateKey = keyof typeof states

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
