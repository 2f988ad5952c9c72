/*
 * Pins down the request body that is built from a filled form. A helper lays changes over a new
 * form of the given kind, builds the request and passes it through JSON, so the tests see what
 * would be sent. The table checks one rule per case against part of the body. The last test
 * compares a whole body, and the one before it checks that a key is absent.
 */
import { expect, it } from 'vitest'
import { newEscalation } from '@/common/escalation/escalationSetting'
import { toGenericField } from '../../fields/fieldValues'
import { freeEntry } from '../model/entries'
import { newForm } from '../model/formRecord'
import { buildRequest, type PreparedForm } from './buildRequest'

/**
 * Appears in the requests only as its ID, 7, under `user`.
 */
const member = { ID: 7, name: 'Ada', homezubID: 1 }
/**
 * Goes out as ID 5 under `group`. A single group still stands for several people, so "all" remains
 * its finish type, whereas with a single member "all" becomes "one".
 */
const team = {
  ID: 5,
  name: 'Team',
  zubID: 1,
  isPublic: 1,
  userCount: 2,
  externalUserCount: 0,
  userStatesCount: {},
}
/**
 * Names another recipient but leaves out `toOthers`, so the member must not be sent. The table
 * sets this rule beside a copy with the switch on, which does send 7.
 */
const rule = {
  escalationMinutes: 60,
  escalationType: 'deadline',
  toCreator: true,
  toRecipients: true,
  toSubscribers: false,
  otherRecipients: [member],
}
/**
 * A stored item that does not repeat yet. Switching `useRepeats` on turns its "onlyMe" into
 * "future"; otherwise a task keeps the mode, while a guest request gets "future" in either case.
 */
const edit = { editMode: 'onlyMe', taskID: 3, dayID: 4, orgRepeatType: 'noRepeat' } as const

/**
 * `changes` comes last and may replace the deadline, which is 1000 by default: 00:16:40 UTC on
 * Thursday, 1 January 1970. The way through JSON drops keys whose value is undefined, so an absent
 * key can be told from one that is null.
 */
function sent(kind: string, changes: Partial<PreparedForm>): unknown {
  return JSON.parse(JSON.stringify(buildRequest({ ...newForm(kind, 1), deadline: 1000, ...changes }, kind)))
}

// Each row holds a name, the kind, the changes and the expected part of the body. In the row with
// the Thursday, `repeatdays` has Sunday and Monday on, which are sent as 7 and 1, and Thursday is
// not added although the deadline falls on it. The end 169200 is 23:00 UTC on 2 January 1970,
// which is midnight of the 3rd one hour east of UTC; it is sent as 172800, midnight UTC of the
// 3rd. Typed categories are joined to one text, and the chosen one goes out as its ID.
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
    'Sunday and Monday without the Thursday to which one was moved',
    'TASK',
    {
      useRepeats: true,
      repeatEnd: 169200,
      repeatdays: [true, true, false, false, false, false, false],
      firstWeekday: 4,
    },
    {
      timeOptions: {
        start: '@1000',
        repeatType: 'weekly',
        repeatEndDate: '@172800',
        rate: 1,
        dayOfWeek: [7, 1],
      },
    },
  ],
  [
    'an escalation after a deadline that there is not',
    'TASK',
    { deadlineOption: 'none', escalationSettings: [{ ...newEscalation([]), escalationType: 'deadline' }] },
    { escalationSettings: [{ escalationType: 'createTime' }] },
  ],
  [
    'an escalation after the creation of a series',
    'TASK',
    { useRepeats: true, escalationSettings: [{ ...newEscalation([]), escalationType: 'createTime' }] },
    { escalationSettings: [{ escalationType: 'deadline' }] },
  ],
  [
    'no escalation where it has nothing to count from',
    'TASK',
    { useRepeats: true, deadlineOption: 'none', escalationSettings: [newEscalation([])] },
    { escalationSettings: [] },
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
    { editMode: 'future', notOverwriteEscalation: true, originalEscalationSettings: [rule] },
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
  // Keys of the body that a row does not name are ignored, but arrays must agree in length. That
  // is why an empty `escalationSettings` or `user` in a row proves that nothing was sent there.
  expect(sent(kind, changes)).toMatchObject(expected)
})

// The table expects null for a repair without a data type. With a data type but no fields the key
// has to be missing altogether, as null would say that there are no values.
it('does not erase custom values whose fields could not be read', () => {
  expect(sent('REPAIR', { dataTypeID: 2 })).not.toHaveProperty('customFieldsValues')
})

// Guards against keys that appear or vanish unnoticed: a new part of the request has to be added
// to the expected body here as well.
it('writes every part of a filled form', () => {
  // The series was weekly before, so "onlyMe" stays, unlike for an item that only begins to
  // repeat. Monday and Thursday are on, which gives 1 and 4. As `public` is 0, the recipients are
  // sent without `all`.
  const body = sent('WALK', {
    editMode: 'onlyMe',
    taskID: 3,
    dayID: 4,
    orgRepeatType: 'weekly',
    selectCreater: true,
    newCreaterMode: 'select',
    newCreater: [{ ...member, ID: 8 }],
    sendCreateNotification: false,
    silent: true,
    isDraft: false,
    ticket: 'ticket',
    templateID: 12,
    headline: 'Round of the cellar',
    body: '<p>With a torch</p>',
    public: 0,
    priority: 'high',
    includeInAnalytics: true,
    tags: [{ text: 'cellar' }, { text: 'night' }],
    category: [{ ID: 9, type: 'category', name: 'Safety', shortName: 'Safety' }, freeEntry('Fire doors')],
    location: [
      { ID: 21, type: 'category', name: 'Cellar', shortName: 'Cellar' },
      freeEntry('Behind the lift'),
    ],
    publishTime: 'datetime',
    newCreateTime: 900,
    deadlineOption: 'select',
    deadline: 1000,
    useRepeats: true,
    repeatType: 'weekly',
    repeatRate: 2,
    repeatEnd: 169200,
    repeatdays: [false, true, false, false, true, false, false],
    completeEarly: true,
    completeEarlyStep: 3,
    completeEarlyType: 'hours',
    completeSubsequently: true,
    completeSubsequentlyStep: 1,
    completeSubsequentlyType: 'days',
    recipientList: [member, team],
    observers: [{ ...member, ID: 9 }],
    taskType: 'coop',
    needsAcception: true,
    recipientEdit: true,
    recipientDiscard: false,
    needsEval: true,
    needsResult: true,
    privateResult: true,
    allowReopen: 'CR',
    remindCreater: 'no',
    remindRecipients: '30',
    remindSubscriber: '60',
    notificationType: 'RECIPIENTS',
    notificationConfig: {
      commentCreater: true,
      commentSubscriber: false,
      commentRecipient: true,
      stateChangeCreater: true,
      stateChangeSubscriber: false,
      stateChangeRecipient: false,
      createCreater: false,
      createSubscriber: true,
      createRecipient: true,
    },
    escalationSettings: [{ ...rule, toOthers: true }],
    additionalFields: [toGenericField({ name: 'keys', type: 'string', value: 'Red ring' })],
  })

  expect(body).toEqual({
    silent: true,
    escalationSettings: [
      {
        escalationMinutes: 60,
        escalationType: 'deadline',
        toCreator: true,
        toRecipients: true,
        toSubscribers: false,
        toOthers: true,
        otherRecipients: { user: [7], group: [] },
      },
    ],
    stateOptions: {
      finishType: 'coop',
      needsAcception: true,
      needsEvaluation: true,
      needsResult: true,
      recipientEdit: true,
      recipientDiscard: false,
      allowReopen: 'CR',
      privateResult: true,
    },
    editOptions: {
      taskID: 3,
      dayID: 4,
      editMode: 'onlyMe',
      becomeCreater: true,
      newCreaterID: 8,
      type: 'WALK',
      sendCreateNotification: false,
    },
    timeOptions: {
      start: '@1000',
      repeatType: 'weekly',
      repeatEndDate: '@172800',
      rate: 2,
      dayOfWeek: [1, 4],
    },
    notificationOptions: { role: { CREATER: 'no', RECIPIENTS: '30', SUBSCRIBER: '60' } },
    basicData: {
      head: 'Round of the cellar',
      text: '<p>With a torch</p>',
      zubID: 1,
      notifyType: 'RECIPIENTS',
      templateID: 12,
      isDraft: false,
      includeInAnalytics: true,
      priority: 'high',
      notificationConfig: {
        commentCreater: 1,
        commentSubscriber: 0,
        commentRecipient: 1,
        stateChangeCreater: 1,
        stateChangeSubscriber: 0,
        stateChangeRecipient: 0,
        createCreater: 0,
        createSubscriber: 1,
        createRecipient: 1,
      },
      tags: 'cellar,night',
      category: 'Fire doors',
      categoryID: 9,
      location: 'Behind the lift',
      locationID: 21,
      ticket: 'ticket',
      isPublic: 0,
      publishTime: 'datetime',
      publishDate: '@900',
      deadlineType: 'deadline',
      additionalFields: [{ name: 'keys', value: 'Red ring', meta: {} }],
      completeEarly: true,
      completeEarlyStep: 3,
      completeEarlyType: 'hours',
      completeSubsequently: true,
      completeSubsequentlyStep: 1,
      completeSubsequentlyType: 'days',
    },
    recipients: { user: [7], group: [5] },
    observers: { user: [9], group: [] },
  })
})
