/*
 * Checks form models field by field without knowing what a field means. Each entry of `forms`
 * pairs an empty form with the function that makes its request and, where there is one, its
 * description in words. `othersThan` proposes other values for a field, and the tests ask whether
 * these alter the request, count as entered and are told to a colleague who loses them. Kept forms
 * are also put back with one field missing. The exceptions are compared exactly, so a new field
 * that is neither handled nor listed makes a test fail.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { clusterPayload, toClusterForm } from '@/analytics/clusters/clusterForm'
import { reportInWords } from '@/analytics/reports/form/inWords'
import { saveBodyOf as reportBody } from '@/analytics/reports/form/saveBody'
import { newSchedule } from '@/analytics/reports/form/scheduleForm'
import { toForm as toAssetForm } from '@/assets/form/assetForm'
import { assetInWords } from '@/assets/form/inWords'
import { saveBodyOf as assetBody } from '@/assets/form/saveBody'
import { newEventForm } from '@/calendar/form/model/eventForm'
import { eventInWords } from '@/calendar/form/model/inWords'
import { saveFields, startForm } from '@/common/announcements/editor/announcementForm'
import { announcementInWords } from '@/common/announcements/editor/inWords'
import { toAsset } from '@/common/assets/assetRecord'
import { newEscalation } from '@/common/escalation/escalationSetting'
import { createFormInput } from '@/common/form/formInput'
import type { FormWords } from '@/common/form/formWords'
import type { KeptContents } from '@/common/form/kept/leftForms'
import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import { pollInWords } from '@/common/polls/form/inWords'
import { toCreateRequest, toModalPoll, VOTERS } from '@/common/polls/form/modalPoll'
import { zubs } from '@/core/zubs/zubs'
import { newArticleForm, NOTIFY, RIGHT } from '@/handbook/form/model/articleForm'
import { articleInWords } from '@/handbook/form/model/inWords'
import { saveBodyOf as articleBody } from '@/handbook/form/model/saveBody'
import { profileInWords } from '@/home/profile/inWords'
import { emptyProfile } from '@/home/profile/profile'
import { toPayload } from '@/home/profile/profilePayload'
import { labelInWords } from '@/housekeeping/labels/editor/inWords'
import { draftOf } from '@/housekeeping/labels/editor/labelDraft'
import { payloadOf } from '@/housekeeping/labels/editor/labelPayload'
import { roomTypesOf } from '@/housekeeping/labels/editor/roomTypes'
import { isRecord } from '@/lib/wire'
import { postInWords } from '@/posts/form/model/inWords'
import { newPostForm } from '@/posts/form/model/postForm'
import { saveBodyOf as postBody } from '@/posts/form/model/saveBody'
import { mergeChanges } from '@/common/sending/mergeChanges'
import { fieldInWords, toFieldBody, toFieldForm } from '@/tasks/fields/dataTypes/manager/fieldForm'
import { newForm } from '@/tasks/form/model/formRecord'
import { taskInWords } from '@/tasks/form/model/inWords'
import { weekdayFlags } from '@/tasks/form/model/schedule'
import { buildRequest } from '@/tasks/form/save/buildRequest'

beforeEach(() => {
  // Some empty forms contain the current time. With a moving clock two of them could differ by
  // themselves, and a field would seem to be sent when it is not. Only `Date` is faked, so timers
  // run as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  // The forms are made for zub 1, so it has to be there before a test calls `empty`.
  zubs.set({
    1: {
      ID: 1,
      name: 'City',
      products: [],
      users: {},
      groups: {},
      ideaCategories: [{ ID: 1, name: 'Garden' }],
    },
  })
})

afterEach(() => void vi.useRealTimers())

interface FormModel {
  name: string
  /**
   * A function, because `forms` is built while the module loads, before the clock and the zub are
   * set. It also gives each check a form of its own to change.
   */
  empty: () => object
  /** The request for a form in which `changed` differs from an empty one. */
  send: (changed: object) => unknown
  /** Choices on which other fields depend. */
  choices?: object[]
  /** What only the form needs. Whatever else no request has is never stored. */
  unsent?: string[]
  /** What such a form says to its reader. */
  says?: (changed: object) => string
  /** What it does not tell them, or by names that nobody reads here. */
  untold?: string[]
}

/**
 * Checks `choices`, `unsent` and `untold` against the fields of the particular form, then returns
 * the looser `FormModel` so that different forms fit into one list. A renamed field therefore
 * shows up as a type error here.
 */
const model = <Form extends object>(
  name: string,
  empty: () => Form,
  body: (form: Form) => unknown,
  {
    inWords,
    ...more
  }: {
    choices?: Partial<Form>[]
    unsent?: (keyof Form & string)[]
    /**
     * Taken out of the remaining options because its lines are joined into one string, which the
     * tests can compare with `!==`.
     */
    inWords?: (form: Form) => FormWords
    untold?: (keyof Form & string)[]
  } = {},
): FormModel => ({
  name,
  empty,
  // Lays the change over a new empty form. The spread is shallow, so a changed record has to bring
  // all its parts, as `othersThan` sees to.
  send: (changed) => body({ ...empty(), ...changed }),
  says: inWords && ((changed) => inWords({ ...empty(), ...changed }).join('\n')),
  ...more,
})

/**
 * Called once for the form and again for the source, so the report's request is made from two
 * schedules with the same start.
 */
const source = () => newSchedule({ areaType: 'task' }, { ID: 1, timezone: '' })
const member = { ID: 7, name: 'Anna', homezubID: 1 }
const group = {
  ID: 5,
  zubID: 1,
  name: 'Team',
  isPublic: 1,
  userCount: 2,
  externalUserCount: 0,
  userStatesCount: {},
}
/**
 * Also one of the entries tried in an empty list, as a list of escalations may need a real rule to
 * make a request.
 */
const rule = newEscalation([{ value: 'createTime', text: '' }])
const all = { read: RIGHT.additional, edit: RIGHT.additional, includeExternals: { read: true, edit: true } }

/**
 * The key 'water' is the one that the asset's `choices` use as `counterType`, so that its words
 * can find a label and a unit.
 */
const configuration = {
  statuses: [],
  counterTypes: [{ key: 'water', label: 'Water', units: [{ ID: 1, label: 'm³' }], hasConsumption: true }],
}

const hotel = { zubID: 1, basicSettingsType: 'housekeeping' } as const
const routine = { ID: 11, name: 'Cleaning', type: 'housekeeping', enabled: true, followUpID: 0 } as const
/**
 * Its IDs tie the label together: group 5 is in the label's `activeSettingGroups`, routine 11 is
 * the key in `activeRoutines`, and 'stay' is the condition below it. Change one and the others
 * have to follow.
 */
const suites = {
  ID: 51,
  superSettingGroupID: 5,
  name: 'Suites',
  routineID: 11,
  activationStatus: 'activated',
  workSettings: [{ settingCondition: 'stay' }],
}
const roomTypes = roomTypesOf([suites], 'housekeeping')
/** With all that a label can have. */
const label = {
  ID: 4,
  name: 'Cot',
  color: '#112233',
  role: 'interval',
  activationStatus: 'activated',
  activeSettingGroups: [5],
  activeRoutines: { 11: { stay: { settingCondition: 'stay', credits: 2, checklistID: 9 } } },
  options: {
    allowAllActivation: true,
    refreshAfter: 2,
    repeatStep: 3,
    repeatType: 'daily',
    etaStart: 420,
    etaEnd: 660,
    etdStart: 540,
    etdEnd: 600,
    criticalTimeDiff: 90,
    allowActivationForWorkUnit: true,
    allowDeactivationForWorkUnit: true,
  },
} satisfies LabelRecord

/**
 * `unsent` and `untold` must follow the order of the fields in the empty form, since arrays are
 * compared by position. `choices` need not mention the plain empty form, which is tried first.
 * Where a model makes requests for several kinds, as the task family does for five, a field counts
 * as sent if one of them carries it.
 */
const forms: FormModel[] = [
  model(
    'an item of the task family',
    () => ({ ...newForm('TASK', 1), ...newEventForm(1, new Date()) }),
    (form) => ['TASK', 'REPAIR', 'GUEST', 'TOOL1', 'EVENT'].map((kind) => buildRequest(form, kind)),
    {
      choices: [
        { deadlineOption: 'none' },
        { useRepeats: true },
        { useRepeats: true, repeatdays: weekdayFlags([]) },
        { useRepeats: true, repeatType: 'monthly', monthType: 'monthlyCount' },
        { completeEarly: true, completeSubsequently: true },
        { publishTime: 'datetime', newCreateTime: 1 },
        { priority: 'high' },
        { editMode: 'future', originalEscalationSettings: [rule] },
        { selectCreater: true, newCreaterMode: 'select', newCreater: [member] },
      ],
      unsent: ['type', 'proposedBy'],
      // The form holds the fields of tasks and appointments alike, so either description may be
      // the one that tells of a field.
      inWords: (form) => [...taskInWords(form), ...eventInWords(form)],
      untold: ['zubID', 'type', 'proposedBy', 'newCreaterMode', 'calendarID', 'notificationType'],
    },
  ),
  model(
    'a post',
    () => newPostForm(1),
    (form) => (['news', 'idea', 'handover'] as const).map((kind) => postBody(kind, form)),
    {
      choices: [
        { publishTime: 'datetime' },
        ...(['datetime', 'activity', 'time'] as const).map((deactivate) => ({ deactivate })),
      ],
      unsent: ['silent', 'endsAfter'],
      inWords: (form) => (['news', 'idea', 'handover'] as const).flatMap((kind) => postInWords(kind)(form)),
      untold: ['zubID', 'endsAfter'],
    },
  ),
  model('an article', () => newArticleForm(1), articleBody, {
    choices: [
      { notifyChoice: NOTIFY.chosen },
      { rightChoice: all },
      { needReviews: true, individualUserSelection: true },
      { needReviews: true, reviewRecipients: [member] },
    ],
    unsent: ['newVersion'],
    inWords: articleInWords,
    untold: ['rightLists', 'zubID', 'category', 'langGroup', 'comments', 'versionDeletionDays'],
  }),
  model(
    'an asset',
    () => toAssetForm(toAsset({ ID: 2, zubID: 1 }), 'edit'),
    (form) => assetBody(form, []),
    {
      choices: [
        { ID: 0 },
        { counterType: 'water' },
        { hasCounterBlock: true, counterType: 'water' },
        { hasCounterBlock: true },
      ],
      // Leaves custom fields out, so a change to them never shows in these words. As a list they
      // would not count as a clash in `canClash` either.
      inWords: (form) => assetInWords(configuration)({ ...form, customFields: [] }),
      untold: ['ID', 'zubID', 'replacedAssetID', 'dataTypeID', 'assetTypeID', 'locationID'],
    },
  ),
  model(
    'a report',
    () => source().form,
    (form) => reportBody(form, source().source, []),
    {
      choices: [
        { duration: 'custom' },
        ...(['weekly', 'monthly', 'yearly'] as const).map((repeat) => ({ repeat })),
        { repeat: 'monthly', monthMode: 'weekDay' },
        { outputAs: 'article' },
        { groupBy: 'day' },
      ],
      unsent: ['runsSoon'],
      inWords: reportInWords,
      untold: ['reportType'],
    },
  ),
  model('a cluster', () => toClusterForm(), clusterPayload),
  model(
    'a label',
    () => draftOf({ ...hotel, editLabel: label }, [routine], roomTypes),
    (draft) => payloadOf(draft, hotel, roomTypes),
    {
      // The rooms can only be of certain kinds.
      unsent: ['settingGroupType', 'idleRoutines'],
      inWords: labelInWords(hotel, [routine]),
      untold: ['ID', 'role', 'createrType', 'createrID'],
    },
  ),
  model('a profile', emptyProfile, (profile) => toPayload(profile, { isAdmin: true, isEmailHidden: false }), {
    choices: [{ addTitle: true }, { userID: 7 }],
    unsent: ['emailConfirm'],
    inWords: (profile) => profileInWords(profile, {}),
    untold: ['gender', 'chosenGender', 'emailConfirm', 'locale', 'pwd1', 'pwd2'],
  }),
  model('a custom field', () => toFieldForm(), toFieldBody, {
    choices: (['number', 'datetime', 'radio'] as const).map((fieldType) => ({ fieldType })),
    inWords: fieldInWords,
  }),
  model('a poll', () => toModalPoll(), toCreateRequest, {
    choices: [{ recipientOption: VOTERS.chosen }],
    unsent: ['was'],
    inWords: pollInWords,
    untold: ['recipientOption', 'was'],
  }),
  model(
    'an announcement',
    () => startForm({ ID: 1 } as never),
    (form) => saveFields(form, 'Pool'),
    {
      choices: [
        { imgKey: 'pool', expirationTime: 1 },
        { imgKey: 'pool' },
        { expirationTime: 1 },
        { imgType: 'url', imgUrl: 'https://hotel.example/pool', expirationTime: 1 },
        { imgType: 'upload', expirationTime: 1 },
      ],
      inWords: announcementInWords,
    },
  ),
]

/** An entry of any list that holds neither words nor people. */
const entry = { ID: 2, zubID: 2, text: 'new', chosen: [], showImage: true }

/** Values that a field may have in place of this one. */
function othersThan(value: unknown): unknown[] {
  // A boolean has a single other value, so two members who both change it agree. Numbers and
  // strings get two, which lets them disagree: 5 gives 6 and 90,065, the second being later by a
  // day (86,400 seconds), an hour (3,600) and a minute (60).
  if (typeof value === 'boolean') return [!value]
  // Of a time, the day, the hour and the minute change.
  if (typeof value === 'number') return [value + 1, value + 90_060]
  if (typeof value === 'string') return [`${value}1`, `${value}2`]
  if (Array.isArray(value)) {
    const list: unknown[] = value
    const [first, ...rest] = list
    // Varies the first entry and keeps the rest: `[1, 2]` becomes `[2, 2]` and `[90061, 2]`.
    if (list.length) return othersThan(first).map((other) => [other, ...rest])
    // An empty list does not show what it holds, so one entry of each known sort is tried. Those
    // that don't fit may make the request throw, which `requestOf` allows for.
    return [[member], [group], [entry], ['new'], [rule]]
  }
  // Null or undefined gives no hint of the type either, hence the mixture of numbers, a word, a
  // member and a list.
  if (!isRecord(value)) return [1_900_000_000, 1, 'new', member, [member]]
  // Changes one part at a time and keeps the others: `{ a: true, b: 1 }` gives one record with `a`
  // false and two with another `b`. Nested records are followed in the same way.
  const changed = Object.entries(value).flatMap(([name, part]) =>
    othersThan(part).map((other) => ({ ...value, [name]: other })),
  )
  // A record without parts has nothing to vary, so it gets an entry under a made-up key.
  return changed.length ? changed : [{ 'user 7': ['new'] }]
}

/** Nothing for values that the field can't have. */
function requestOf({ send }: FormModel, changed: object): string | undefined {
  try {
    // Wrapped in an object because `JSON.stringify(undefined)` is itself undefined. A form that
    // sends no body gives '{}' instead and is not mistaken for one that failed.
    return JSON.stringify({ body: send(changed) })
  } catch {
    return undefined
  }
}

it.each(forms)('$name: whatever is changed changes the request', (form) => {
  const { empty, choices = [], unsent = [] } = form
  // One choice and one value that alter the request are enough. A field that matters only for a
  // monthly report, say, is found under that choice and need not show in the empty form.
  const isSent = ([name, value]: [string, unknown]) =>
    [{}, ...choices].some((choice) =>
      othersThan(value).some((other) => {
        const request = requestOf(form, { ...choice, [name]: other })
        // The comparison is with the same choice without the change, so the effect of the choice
        // itself is not credited to the field. A value that made the request throw proves nothing.
        return request !== undefined && request !== requestOf(form, choice)
      }),
    )
  const ignored = Object.entries(empty()).filter((field) => !isSent(field))
  // Exact in both directions: a listed field that is sent after all fails as well.
  expect(ignored.map(([name]) => name)).toEqual(unsent)
})

it.each(forms)('$name: whatever is changed counts as entered', ({ empty }) => {
  const counts = (changed: object) => {
    const form = empty()
    // Created while the form is still empty and changed afterwards in place, so that the change is
    // measured against the empty state.
    const input = createFormInput(() => form)
    Object.assign(form, changed)
    return input.hasEntries()
  }
  // Stricter than the check of requests: every proposed value has to count, and no `choices` help.
  const unseen = Object.entries(empty()).filter(
    ([name, value]) => !othersThan(value).every((other) => counts({ [name]: other })),
  )
  expect(unseen.map(([name]) => name)).toEqual([])
})

/** Whether only one of two members can have the field as they want it. Lists are merged entry by entry. */
function canClash(value: unknown): boolean {
  const onLoss = vi.fn()
  // Tries each pair of changes, the same one on both sides included. `value` is what both members
  // started from.
  for (const mine of othersThan(value))
    for (const theirs of othersThan(value)) mergeChanges(mine, value, theirs, onLoss)
  // Lists are left out even if a merge of their entries reports a loss.
  return !Array.isArray(value) && onLoss.mock.calls.length > 0
}

it.each(forms)('$name: what a colleague can lose is told', ({ empty, says, choices = [], untold = [] }) => {
  // Models without a description, such as the cluster, pass without being checked.
  if (!says) return
  const isTold = ([name, value]: [string, unknown]) =>
    [{}, ...choices].some((choice) =>
      othersThan(value).some((other) => says({ ...choice, [name]: other }) !== says(choice)),
    )
  // Only fields that can clash are of interest here. One that is told under any of the choices is
  // not listed, the rest must equal `untold`.
  const lost = Object.entries(empty()).filter((field) => canClash(field[1]) && !isTold(field))
  expect(lost.map(([name]) => name)).toEqual(untold)
})

it.each(forms)('$name: what was kept before a field was added can be sent', ({ empty, send }) => {
  // Plays through, for each field in turn, that it is the one added since the form was kept.
  for (const added of Object.keys(empty())) {
    // The round trip through JSON gives what text storage would: a separate copy, in which fields
    // that are undefined are gone.
    const kept = JSON.parse(JSON.stringify(createFormInput(empty).keep())) as KeptContents
    const { [added]: _, ...fields } = { ...kept.state.fields } as Record<string, unknown>
    // The name is taken out as well as the value, since a form kept earlier would have known
    // neither.
    const names = kept.state.names.filter((name) => name !== added)
    const form = empty()
    createFormInput(() => form).putBack({ ...kept, state: { ...kept.state, fields, names } })
    // The missing field has to fall back to its empty value, so the request equals that of an
    // untouched form. `added` is the message that names the field on failure.
    expect(send(form), added).toEqual(send({}))
  }
})

it.each([
  ['task', () => newForm('TASK', 1)],
  ['appointment', () => newEventForm(1, new Date())],
])('a kept series of a %s is taken in as a whole', (_, empty) => {
  // Two separate forms: one is filled in and left, the other is opened later and takes in what was
  // kept.
  const [left, form] = [empty(), empty()]
  const input = createFormInput(() => left)
  // Set after the input was created, so that it is a change to the form and not part of its start.
  left.useRepeats = true
  // Besides filling the form, `putBack` returns a result, and true is expected here for a series
  // with nothing else changed.
  expect(createFormInput(() => form).putBack(input.keep())).toBe(true)
})
