import { afterEach, expect, it, vi } from 'vitest'
import { zubs } from '@/core/zubs/zubs'
import { toGenericField } from '../../fields/fieldValues'
import type { RepeatType } from '../../item/taskRecord'
import { toTask } from '../../item/toTask'
import { applyItem } from './applyItem'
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
  ['TASK', { publishTime: 'datetime' }, {}, ['publishTime']],
  ['TASK', { selectCreater: true }, {}, []],
  ['TASK', { selectCreater: true, newCreaterMode: 'select' }, {}, ['newCreater']],
  ['WALK', {}, {}, ['public']],
  ['WALK', { public: 0, recipientList: [member(7), member(8)] }, {}, ['taskType']],
  ['TOOL1', field('bool', false), {}, []],
  ['TOOL1', field('number', 0), {}, []],
  ['TOOL1', field('number', ''), {}, ['fields']],
  ['TOOL1', field('hidden', ''), {}, []],
])('checks a %s with %j under %j', (type, changes, demands, expected) => {
  expect(Object.keys(validate({ ...newForm(type, 1), ...filled, ...changes }, demands))).toEqual(expected)
})

afterEach(() => {
  zubs.set(null)
  vi.unstubAllEnvs()
})

const stamp = (time: string) => new Date(time).getTime() / 1000

it.each<[type: string, rhythm: RepeatType, timezone: string]>([
  ...(['daily', 'weekly', 'monthly', 'monthCount', 'annual'] as const).map(
    (rhythm): [string, RepeatType, string] => ['TASK', rhythm, 'Europe/Berlin'],
  ),
  ['WALK', 'daily', 'Europe/Berlin'],
  ['REPAIR', 'daily', 'Europe/Berlin'],
  ['TASK', 'daily', 'America/New_York'],
  ['TASK', 'daily', 'Asia/Tokyo'],
])('lets each day of a series be saved, for a %s that repeats %s in %s', (type, rhythm, timezone) => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  zubs.set({ 1: { ID: 1, name: 'City', products: [], users: {}, groups: {}, timezone } })
  const offset = { 'Europe/Berlin': '+02:00', 'America/New_York': '-04:00' }[timezone] ?? '+09:00'
  const errorOn = (day: string) => {
    const end = stamp('2026-06-30T00:00Z')
    const times = ['00:30', '09:00', '23:30'].map((time) => stamp(`${day}T${time}${offset}`))
    const errors = times.map((deadline) => {
      const event = toTask({
        taskID: 3,
        dayID: 4,
        zubID: 1,
        type,
        deadline,
        repeat: { type: rhythm, rate: 1, end },
      })
      return validate({ ...newForm(type, 1), ...applyItem({ event }, 'future') }, {}).repeatEnd
    })
    return new Set(errors)
  }
  for (const day of ['2026-06-01', '2026-06-15', '2026-06-30'])
    expect(errorOn(day)).toEqual(new Set([undefined]))
  expect(errorOn('2026-07-01')).toEqual(new Set(['The repetition must not end before the deadline.']))
})
