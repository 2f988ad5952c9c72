import { expect, it } from 'vitest'
import { toGenericField } from '../../fields/fieldValues'
import { freeEntry } from './entries'
import { newForm, type TaskFormRecord } from './formRecord'
import { validate, type Demands } from './validate'

const member = (ID: number) => ({ ID, name: 'Ada', homezubID: 1 })
const filled = { headline: 'Leak', category: [freeEntry('Pipe')], recipientList: [member(7)] }
const field = (type: string, value?: unknown) => ({
  additionalFields: [toGenericField({ name: 'a', type, value, optional: 'false' })],
})

it.each<[string, Partial<TaskFormRecord>, Demands, string[]]>([
  ['REPAIR', {}, {}, []],
  [
    'REPAIR',
    { headline: ' ', category: [], recipientList: [] },
    {},
    ['headline', 'category', 'recipientList'],
  ],
  ['REPAIR', { recipientList: [] }, { isDispatchedByOthers: true }, []],
  ['TASK', { category: [], recipientList: [], public: 2 }, {}, []],
  ['TASK', {}, { formSettings: { categoryRequired: '1', locationRequired: 1 } }, ['category', 'location']],
  ['TASK', { useRepeats: true, deadline: 2000, repeatEnd: 1000 }, {}, ['repeatEnd']],
  ['TASK', { publishTime: 'datetime' }, {}, ['publishTime']],
  ['TASK', { selectCreater: true }, {}, []],
  ['TASK', { selectCreater: true, newCreaterMode: 'select' }, {}, ['newCreater']],
  ['WALK', {}, {}, ['public']],
  ['WALK', { public: 0, recipientList: [member(7), member(8)] }, {}, ['taskType']],
  ['TOOL1', field('bool', false), {}, []],
  ['TOOL1', field('number', 0), {}, []],
  ['TOOL1', field('number', ''), {}, ['fields']],
])('checks a %s with %j under %j', (type, changes, demands, expected) => {
  expect(Object.keys(validate({ ...newForm(type, 1), ...filled, ...changes }, demands))).toEqual(expected)
})
