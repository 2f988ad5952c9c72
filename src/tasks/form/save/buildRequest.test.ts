import { expect, it } from 'vitest'
import { toGenericField } from '../../fields/fieldValues'
import { freeEntry } from '../model/entries'
import { newForm } from '../model/formRecord'
import { buildRequest, type PreparedForm } from './buildRequest'

const member = { ID: 7, name: 'Ada', homezubID: 1 }
const team = {
  ID: 5,
  name: 'Team',
  zubID: 1,
  isPublic: 1,
  userCount: 2,
  externalUserCount: 0,
  userStatesCount: {},
}
const rule = {
  escalationMinutes: 60,
  escalationType: 'deadline',
  toCreator: true,
  toRecipients: true,
  toSubscribers: false,
  otherRecipients: [member],
}
const edit = { editMode: 'onlyMe', taskID: 3, dayID: 4, orgRepeatType: 'noRepeat' } as const

function sent(kind: string, changes: Partial<PreparedForm>): unknown {
  return JSON.parse(JSON.stringify(buildRequest({ ...newForm(kind, 1), deadline: 1000, ...changes }, kind)))
}

it.each<[string, string, Partial<PreparedForm>, object]>([
  [
    'one member',
    'TASK',
    { taskType: 'all', recipientList: [member] },
    { stateOptions: { finishType: 'one' } },
  ],
  ['one group', 'TASK', { taskType: 'all', recipientList: [team] }, { stateOptions: { finishType: 'all' } }],
  [
    'everyone',
    'TASK',
    { public: 2, recipientList: [member] },
    { basicData: { isPublic: 1 }, recipients: { user: [], group: [], all: true } },
  ],
  [
    'Sunday and Monday',
    'TASK',
    { useRepeats: true, repeatEnd: 5000, repeatdays: [true, true, false, false, false, false, false] },
    {
      timeOptions: {
        start: '@1000',
        repeatType: 'weekly',
        repeatEndDate: '@5000',
        rate: 1,
        dayOfWeek: [7, 1],
      },
    },
  ],
  [
    'a counted weekday',
    'WALK',
    { useRepeats: true, repeatType: 'monthly', monthType: 'monthlyCount' },
    { timeOptions: { repeatType: 'monthCount' } },
  ],
  ['a to-do template', 'TODO', { isTemplate: true }, { editOptions: { type: 'TASK_TEMPLATE' } }],
  ['a new item from a template', 'TASK', { taskID: 3, dayID: 0 }, { editOptions: { taskID: 0 } }],
  ['a single item', 'TASK', edit, { editOptions: { taskID: 3, dayID: 4, editMode: 'onlyMe' } }],
  [
    'an item that begins to repeat',
    'TASK',
    { ...edit, useRepeats: true },
    { editOptions: { editMode: 'future' } },
  ],
  ['a guest request', 'GUEST', edit, { editOptions: { editMode: 'future' } }],
  [
    'typed and chosen categories',
    'REPAIR',
    { category: [{ ID: 9, type: 'category', name: 'A', shortName: 'A' }, freeEntry('b'), freeEntry('c')] },
    { basicData: { categoryID: 9, category: 'b, c', deadlineType: 'noDeadline' }, customFieldsValues: null },
  ],
  [
    'false and 0 as values',
    'TOOL1',
    {
      additionalFields: [
        toGenericField({ name: 'a', type: 'bool', value: false }),
        toGenericField({ name: 'b', type: 'string' }),
        toGenericField({ name: 'c', type: 'number', value: 0 }),
      ],
    },
    {
      basicData: {
        additionalFields: [
          { name: 'a', value: false },
          { name: 'c', value: 0 },
        ],
      },
    },
  ],
  [
    'other recipients that are switched off',
    'TASK',
    { escalationSettings: [rule, { ...rule, toOthers: true }] },
    { escalationSettings: [{ otherRecipients: { user: [] } }, { otherRecipients: { user: [7] } }] },
  ],
  [
    'kept escalations',
    'TASK',
    { notOverwriteEscalation: true, originalEscalationSettings: [rule] },
    { ignoreEscalationData: true, escalationSettings: [{ escalationMinutes: 60 }] },
  ],
  [
    'an all-day appointment',
    'EVENT',
    {
      allDay: true,
      startTime: new Date(2027, 0, 5).getTime() / 1000,
      endTime: new Date(2027, 0, 6).getTime() / 1000,
    },
    { timeOptions: { startDate: '05.01.2027', endDate: '06.01.2027', allDay: 'on', ignoreHours: 'on' } },
  ],
])('writes %s', (_case, kind, changes, expected) => {
  expect(sent(kind, changes)).toMatchObject(expected)
})

it('does not erase custom values whose fields could not be read', () => {
  expect(sent('REPAIR', { dataTypeID: 2 })).not.toHaveProperty('customFieldsValues')
})
