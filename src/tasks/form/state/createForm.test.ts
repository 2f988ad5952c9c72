/*
 * Checks how a new or edited repair order fills itself from its type, its place, an asset, a
 * template and the clock, and when it stops doing so because the member has decided. `openForm`
 * signs in against a simulated server with one tree of types and two of places, then creates the
 * form from an address. With `zubID` the form starts as a new order; with `taskID` it is an edit
 * and gets its fields through `apply`. Later tests cover the repetition and the checklist when a
 * task turns into another kind.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { effectScope } from 'vue'
import { toTemplate, type TemplateOptions, type TemplateRecord } from '@/common/templates/templateRecord'
import { freshApp } from '@/core/session/testing/freshApp'
import { toTask } from '../../item/toTask'
import type { WireTask } from '../../item/wireTask'
import { freeEntry } from '../model/entries'
import { beginOn, repetitionDays, weekdayFlags } from '../model/schedule'

/**
 * `fields` come last, so a root can replace the level 2 that its children get.
 */
const node = (ID: number, name: string, fields: object = {}) => ({ ID, name, level: 2, ...fields })

/**
 * Each type differs in what it proposes: 2 has a description and a finish type, 3 is for all
 * members and escalates, 5 is public, 4 names member 7 as recipient and observer, 6 names member 8
 * as recipient only.
 */
const repairTypes = node(1, 'Hotel', {
  level: 1,
  isPublic: '0',
  children: [
    node(2, 'Heating > Boiler', {
      description: '<p>Degrees:</p>',
      isDescriptionSet: 1,
      config: { finishType: 2 },
    }),
    node(3, 'Fire', {
      defaultRecipients: { all: true },
      escalationSettings: [{ escalationMinutes: '5', escalationType: 'createTime' }],
    }),
    node(5, 'Garden', { isPublic: '1' }),
    node(4, 'Lift', { defaultRecipients: { user: [7] }, defaultObservers: { user: [7] } }),
    node(6, 'Pool', { defaultRecipients: { user: [8] } }),
  ],
})

beforeEach(() => localStorage.clear())

/**
 * `granted` lists the member's rights for repair orders in zub 5; ['private'] becomes { private: 1
 * }. An empty list leaves the member with none of them.
 */
async function openForm(address: string, granted = ['private', 'createOther']) {
  const app = await freshApp({
    'zub.json': { success: true, zubs: { 5: { ID: 5, products: ['tmChecklists'] } } },
    'user/rightInfo.json': {
      success: true,
      rights: { 5: { repair: Object.fromEntries(granted.map((name) => [name, 1])) } },
    },
    'repairTypes/get': { success: true, types: { 5: repairTypes } },
    'roomLocation/get': {
      success: true,
      locations: {
        2: node(20, 'Altstadt', { level: 1, children: [node(21, 'Spa')] }),
        5: node(10, 'Hotel', { level: 1, children: [node(11, 'Bar'), node(12, 'Kitchen')] }),
      },
    },
  })
  await app.logIn()
  const { router } = await import('@/core/navigation/router')
  // The route only has to exist, so that the address can be read. No form component is mounted,
  // and the tests call by hand what one would trigger.
  router.addRoute({ path: '/form', component: {} })
  await router.push(`/form?type=REPAIR&${address}`)

  const { createForm } = await import('./createForm')
  const { readFormParams } = await import('./formParams')
  const { entriesOf } = await import('../model/entries')
  const { state, filler, input, ...rules } = createForm(readFormParams())
  const choose = (ID: number) => rules.types.setCategory(entriesOf(state.kind.value.tree, ID))
  async function apply(wire: WireTask, template?: TemplateRecord) {
    const event = toTask({ zubID: 5, type: 'REPAIR', ...wire })
    // The trees must be there before the fields are made, because the stored IDs are looked up in
    // them.
    await filler.readTrees(event)
    const fields = filler.fieldsOf({ event }, template)
    // An edit merges what arrives with what the member has changed since; a new order is filled as
    // a proposal.
    if (state.params.edit) input.catchUp(fields)
    else input.fill(() => Object.assign(state.form, fields))
  }
  // An edit has nothing to propose yet: its fields come with the first `apply`.
  if (!state.params.edit) await filler.startNew()
  return { choose, apply, followClock: input.followClock, ...rules }
}

it('follows the type with title, options and description, until the member takes over', async () => {
  const { form, choose } = await openForm('zubID=5&locationID=11')
  expect(form).toMatchObject({
    headline: 'Repair order in Bar',
    public: 0,
    taskType: 'one',
    needsAcception: true,
  })
  // The title is put together from type and place, and the ">" in "Heating > Boiler" turns into
  // "|". Finish type 2 becomes "coop".
  choose(2)
  expect(form).toMatchObject({
    headline: 'Heating | Boiler in Bar',
    taskType: 'coop',
    body: '<p>Degrees:</p>',
  })
  // Type 3 has no description, so that of type 2 has to go again instead of staying in the body.
  choose(3)
  expect(form).toMatchObject({ headline: 'Fire in Bar', body: '', public: 2 })

  // Title and `needsResult` are now the member's own and survive the next type. `taskType` was not
  // touched, so it still follows.
  Object.assign(form, { headline: 'Smoke', needsResult: true })
  choose(2)
  expect(form).toMatchObject({ headline: 'Smoke', needsResult: true, taskType: 'coop' })
})

it('gives way to no late template in whom the member has addressed, and when', async () => {
  const { form, apply, types, schedule } = await openForm('zubID=5')
  const { deadline } = form
  const { user } = await import('@/core/session/user')
  // Recipients and deadline are settled before the template arrives, as happens when it loads
  // slowly.
  types.setReach({ recipientList: [user.get()] })
  schedule.setHasDeadline(true)
  const template = toTemplate({ ID: 1, itemID: 2, itemType: 'task', zubID: 5 })
  // The template is for everybody and brings another deadline; neither may replace what is already
  // chosen.
  await apply({ realRecipients: { all: true }, deadline: 1_900_000_000 }, template)
  expect(form).toMatchObject({ public: 1, recipientList: [{ ID: 7 }], deadline })
})

it.each([0, 1])(
  'gives recipients and the visibility %i back when it is no longer for all members',
  async (visibility) => {
    const { form, types } = await openForm('zubID=5')
    const { user } = await import('@/core/session/user')
    const { allMembers } = await import('@/common/pickers/recipients/allMembers')
    // The switch writes through `setReach`, so its change passes through the same rules as one
    // made in the form.
    const isForEveryone = allMembers(form, types.isHidden, (visibility) =>
      types.setReach({ public: visibility }),
    )
    types.setReach({ recipientList: [user.get()], public: visibility })
    isForEveryone.value = true
    expect(form.public).toBe(2)
    // Switching off must restore both parts: the emptied list of recipients, and the 0 or 1 that
    // the 2 had replaced.
    isForEveryone.value = false
    expect(form).toMatchObject({ public: visibility, recipientList: [{ ID: 7 }] })
  },
)

it.each([0, 1])(
  'an order stored with the visibility %i is closed with its type, and opened by none',
  async (isPublic) => {
    // Type 5 is public and type 4 is not. On the way back the stored visibility counts: an order
    // stored with 0 stays at 0, although type 5 would give a new order 1.
    const { form, apply, choose } = await openForm('taskID=1')
    await apply({ categoryID: 5, isPublic, realRecipients: { user: [8] } })
    choose(4)
    expect(form.public).toBe(0)
    choose(5)
    expect(form.public).toBe(isPublic)
  },
)

// Each row is laid over an order of type 4, whose proposal is member 7 as recipient and observer.
// An empty list of observers is an answer of its own and is kept, while a missing one is filled
// in. In the last row type 3 proposes everybody, but the stored visibility 0 wins over its 2.
it.each<[string, WireTask, object]>([
  ['without recipients', {}, { recipientList: [{ ID: 7 }], observers: [{ ID: 7 }], public: 0 }],
  ['for somebody', { realRecipients: { user: [8] } }, { recipientList: [{ ID: 8 }] }],
  ['without observers', { observers: { user: [] } }, { observers: [] }],
  ['for everybody', { realRecipients: { all: true } }, { recipientList: [], public: 2 }],
  ['of a type for everybody', { categoryID: 3, isPublic: 1 }, { recipientList: [], public: 2 }],
  ['of a type for everybody that is hidden', { categoryID: 3 }, { recipientList: [], public: 0 }],
])('an edited order %s gets whom its type proposes, where it names nobody', async (_, wire, expected) => {
  const { form, apply } = await openForm('taskID=1')
  await apply({ title: 'Stuck', categoryID: 4, isPublic: 0, ...wire })
  expect(form).toMatchObject(expected)
})

it("copies a type's escalations when it is chosen, and at no other change", async () => {
  const { form, choose, types } = await openForm('zubID=5')
  choose(3)
  // The wire has the minutes as the text "5", the form as a number.
  expect(form.escalationSettings).toMatchObject([{ escalationMinutes: 5 }])
  // The member has removed the escalations. Other changes run through the same rules and must not
  // copy them from the type again.
  form.escalationSettings = []
  types.setReach({ taskType: 'all' })
  types.setReach({ public: 1 })
  expect(form.escalationSettings).toEqual([])
})

// The three sets of rights must give the same result: 0 without a type, 1 with the public type 5,
// and 0 again with type 4.
it.each([
  ['may choose', ['private', 'createOther']],
  ['may not choose', ['createOther']],
  ['may choose neither that nor the recipients', []],
])('keeps closed what its type closes, also for whoever %s', async (_, granted) => {
  const { form, choose } = await openForm('zubID=5', granted)
  expect(form.public).toBe(0)
  choose(5)
  expect(form.public).toBe(1)
  choose(4)
  expect(form.public).toBe(0)
})

it('opens no closed type to whoever takes it from all members, also after the app has ended', async () => {
  const { form, choose, types } = await openForm('zubID=5', ['createOther'])
  const { allMembers } = await import('@/common/pickers/recipients/allMembers')
  choose(3)
  expect(form.public).toBe(2)
  // Each call builds a new switch, which knows nothing of what an earlier one had set aside. That
  // stands for an app that was closed in between.
  const toggle = () =>
    allMembers(form, types.isHidden, (visibility) => types.setReach({ public: visibility }))
  // There is no earlier visibility to give back here, so the type decides, and type 3 is not
  // public.
  toggle().value = false
  expect(form.public).toBe(0)
  choose(4)
  toggle().value = true
  toggle().value = false
  expect(form.public).toBe(0)
})

// The types are chosen one after another. Type 4 names member 7 twice, 5 names nobody and changes
// no list, and 6 replaces the recipients but leaves the observers. After type 3 the visibility
// falls from 2 to the 1 of type 5.
it.each<[string, types: number[], expected: object]>([
  ['stays for those of a type when the next one names nobody', [4, 5], { recipientList: [{ ID: 7 }] }],
  ['is for those of a later type', [4, 5, 6], { recipientList: [{ ID: 8 }], observers: [{ ID: 7 }] }],
  ['is for all members only with the type that says so', [3, 5], { recipientList: [], public: 1 }],
])('a new order %s', async (_, types, expected) => {
  const { form, choose } = await openForm('zubID=5')
  types.forEach(choose)
  expect(form).toMatchObject(expected)
})

it('lets no type address others for whoever may not', async () => {
  const { form, choose } = await openForm('zubID=5', [])
  // Type 3 would address all members. Without the right to do so the order stays with the member,
  // who has the ID 7 here.
  choose(3)
  expect(form).toMatchObject({ public: 0, recipientList: [{ ID: 7 }] })
})

// "Fire in Cellar" is just what the form itself would write for type 3 in that place, so it counts
// as proposed and follows the new type. "Smoke" is not, and stays.
it.each([
  ['Smoke', 'Smoke'],
  ['Fire in Cellar', 'Heating | Boiler in Cellar'],
])('changes the stored title "%s" with the type to "%s"', async (title, expected) => {
  const { form, choose, apply } = await openForm('taskID=1')
  await apply({ title, categoryID: 3, locExtra: 'Cellar' })
  choose(2)
  expect(form).toMatchObject({ headline: expected, location: [{ ID: null, name: 'Cellar' }] })
})

it('lets an asset propose its place, which goes with it, and move nothing that was said', async () => {
  const { form, types, choose } = await openForm('zubID=5')
  // Title and places are compared together, because the title has to name the place that the asset
  // brought.
  const says = () => [form.headline, ...form.location.map(({ shortName }) => shortName)]
  const [iceMachine, dishwasher] = [
    { ID: 1, name: 'Ice machine', locationID: 11 },
    { ID: 2, name: 'Dishwasher', locationID: 12 },
  ]
  // The machine stands in the bar (11) and the dishwasher in the kitchen (12). While the member
  // has named no place, each asset replaces that of the one before, and `null` takes it away.
  choose(3)
  types.setAsset(iceMachine)
  expect(says()).toEqual(['Fire in Bar', 'Bar'])
  types.setAsset(dishwasher)
  expect(says()).toEqual(['Fire in Kitchen', 'Kitchen'])
  types.setAsset(null)
  expect(says()).toEqual(['Fire'])

  types.setAsset(iceMachine)
  const [bar] = form.location
  // Adding a place makes the whole list the member's own, including the bar that the asset had
  // proposed, so the dishwasher no longer moves it.
  types.setLocation([...form.location, freeEntry('Behind the counter')])
  types.setAsset(dishwasher)
  expect(says()).toEqual(['Fire in Bar', 'Bar', 'Behind the counter'])
  // Who has said where it is, has said so for any asset.
  if (bar) types.setLocation([bar])
  types.setAsset(iceMachine)
  types.setAsset(null)
  expect(says()).toEqual(['Fire in Bar', 'Bar'])
})

// The clock stands at 8 January, 11:00, when the deadline is renewed. The usual proposal is the
// next day at 9:00. With the template's two days and 600 minutes it is 10 January at 10:00. A time
// without a number of days falls back to the usual one.
it.each<[string, options: TemplateOptions | undefined, day: number, hour: number]>([
  ['by itself', undefined, 9, 9],
  ['by the rule of a template', { timeUntilDeadline: 600, daysUntilDeadline: 2 }, 10, 10],
  ['as usual for a template that names no day', { timeUntilDeadline: 600 }, 9, 9],
])(
  'renews a deadline that it proposes %s once that has passed, until the member sets the very same',
  async (_, options, day, hour) => {
    // Only `Date` is replaced. Timers stay real, so that the requests made while the form opens
    // can still finish.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 4, 22) })
    onTestFinished(() => void vi.useRealTimers())
    const { form, apply, followClock, schedule } = await openForm('zubID=5')
    if (options) await apply({}, toTemplate({ ID: 1, itemID: 2, itemType: 'task', zubID: 5, options }))
    const proposed = form.deadline
    const deadlineAt = (...time: [day: number, hour: number]) => {
      vi.setSystemTime(new Date(2027, 0, ...time))
      followClock()
      return form.deadline
    }
    // The proposal still lies ahead on the 5th at 8:00, so the clock leaves it alone.
    expect(deadlineAt(5, 8)).toBe(proposed)
    // Switching the deadline on does not yet make it a chosen one; it is still renewed afterwards.
    schedule.setHasDeadline(true)
    const renewed = new Date(2027, 0, day, hour).getTime() / 1000
    expect(deadlineAt(8, 11)).toBe(renewed)
    // The value stays the same, but now the member has set it. It therefore stays on the 12th too,
    // although it has passed.
    schedule.setDeadline(renewed)
    expect(deadlineAt(12, 11)).toBe(renewed)
  },
)

// It is 8 January, 10:00, and the draft holds the 5th, which has passed. The entry in `proposedBy`
// marks that deadline as merely proposed, so it moves to the 9th. Without the entry it counts as
// chosen and stays.
it.each([
  ['that nobody had chosen counts from today', { proposedBy: {} }, 9],
  ['that was chosen stays', {}, 5],
])("a draft's deadline %s", async (_, more, day) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 8, 10) })
  const { form, apply, followClock } = await openForm('zubID=5')
  const at = (date: number) => new Date(2027, 0, date, 9).getTime() / 1000
  const options = { isDraft: true, deadlineOption: 'select', tmFields: { deadline: at(5) }, ...more }
  await apply({}, toTemplate({ ID: 1, itemID: 2, itemType: 'task', zubID: 5, options }))
  followClock()
  expect(form.deadline).toBe(at(day))
  vi.useRealTimers()
})

it('leaves the deadline where others have moved it for whoever has changed only the repetition', async () => {
  const { form, apply, schedule } = await openForm('taskID=3&dayID=0')
  const [before, now] = [new Date(2027, 0, 29, 9), new Date(2027, 0, 30, 9)].map(
    (day) => day.getTime() / 1000,
  )
  // The first `apply` is the state that the member began with, the second what others have stored
  // since. The repetition is the member's change, the deadline is not, so the newer one is taken.
  await apply({ deadline: before })
  schedule.setUseRepeats(true)
  await apply({ deadline: now })
  expect(form).toMatchObject({ useRepeats: true, deadline: now })
})

it('keeps deadline, weekdays and completion window in step', async () => {
  const { form, schedule } = await openForm('zubID=5')
  form.type = 'TASK'
  const daysFrom = (day: number) => {
    schedule.setDeadline(new Date(2027, 0, day, 10).getTime() / 1000)
    return repetitionDays(form).repeatdays
  }
  // 29 January 2027 is a Friday, weekday 5.
  expect(daysFrom(29)).toEqual(weekdayFlags([5]))
  schedule.setSchedule(beginOn(form.deadline ?? 0, weekdayFlags([1, 3, 5])))
  // The 27th is a Wednesday and already one of the chosen days, so nothing changes. The 28th is a
  // Thursday: it takes the place of the Friday that the series was set to begin on, which gives 1,
  // 3 and 4.
  expect(daysFrom(27)).toEqual(weekdayFlags([1, 3, 5]))
  expect(daysFrom(28)).toEqual(weekdayFlags([1, 3, 4]))
  schedule.setRepeatChoice('halfyearly')
  // The 28th is the fourth Thursday of the month, and Thursday is weekday 4, so both numbers are
  // 4. Half-yearly is kept as monthly with a rate of 6.
  expect(repetitionDays(form)).toMatchObject({ dayInMonth: 28, repeatNumber: 4, dayInWeekMonth: 4 })
  expect(form).toMatchObject({
    repeatType: 'monthly',
    repeatRate: 6,
    completeEarlyStep: 2,
    completeEarlyType: 'weeks',
  })

  // A completion window that the member has set stays at 5 days. The step for late completion was
  // not touched and follows the daily rhythm.
  Object.assign(form, { completeEarly: true, completeEarlyStep: 5, completeEarlyType: 'days' })
  schedule.setRepeatChoice('daily')
  expect(form).toMatchObject({ completeEarlyStep: 5, completeSubsequentlyStep: 12, repeatRate: 1 })
})

// A typed category becomes an entry without an ID, after the one from the tree if there is one.
it.each([
  [{ catExtra: 'Lift' }, [{ ID: null, name: 'Lift' }]],
  [{ categoryID: 3, catExtra: 'Lift' }, [{ ID: 3 }, { ID: null, name: 'Lift' }]],
])('keeps the typed category of an item stored with %j', async (stored, category) => {
  const { form, apply } = await openForm('taskID=1')
  await apply(stored)
  expect(form.category).toMatchObject(category)
})

// Place 21 belongs to the tree of zub 2 and is dropped, while 11 is in that of zub 5. Category 77
// is in no tree here, so it is left out both times.
it.each([
  ['another zub', 21, []],
  ['this zub', 11, [{ ID: 11 }]],
])('takes the room of a template only when it is one of this zub: %s', async (_, locationID, location) => {
  const { form, apply } = await openForm('zubID=5')
  await apply({ isTemplate: 1, categoryID: 77, locationID })
  expect(form).toMatchObject({ category: [], location })
})

it.each([
  ['WALK', 'checkpoint'],
  ['INSPECTION', 'status'],
])('begins a task that becomes a %s with rows of the kind "%s"', async (type, kind) => {
  const { form, attachments } = await openForm('zubID=5')
  const { useChecklistFormCtrl } = await import('../../checklist/editor/useChecklistFormCtrl')
  // Opening the editor is what puts the empty rows in, so it has to run before their kinds are
  // read.
  const openEditor = () => {
    const api = attachments.checklistApi.value
    if (api)
      effectScope().run(() =>
        useChecklistFormCtrl(
          () => api,
          () => false,
        ),
      )
    return api?.checklist.quests.map(({ questType }) => questType)
  }
  form.type = 'TASK'
  attachments.renewChecklist()
  attachments.setHasChecklist(true)
  expect(openEditor()).toEqual(['quest', 'quest', 'quest'])
  form.type = type
  // The untouched rows of the task must not remain: they are replaced by three of the kind that
  // belongs to the new type.
  attachments.renewChecklist()
  expect(openEditor()).toEqual([kind, kind, kind])
})

it('keeps the checklist of a task that becomes a walk, and whose it is', async () => {
  const { form, attachments } = await openForm('taskID=1')
  const item = { ID: 9, quests: [{ ID: 2, quest: 'Lights off' }] }
  const attachements = [{ ID: 1, title: '', role: 'checklist', item }]
  attachments.adopt(toTask({ taskID: 1, dayID: 4, zubID: 5, type: 'TASK', attachements }))
  // Here the checklist has content. It keeps its ID and its questions, and its subject keeps task
  // and day while taking on the new type.
  form.type = 'WALK'
  attachments.renewChecklist()
  expect(attachments.checklistApi.value).toMatchObject({
    editMode: true,
    subject: { taskID: 1, dayID: 4, type: 'WALK' },
    checklist: { ID: 9, transferResponses: true, quests: [{ ID: 2, quest: 'Lights off' }] },
  })
})

it('puts back the checklist of a task that had become an inspection as that of one', async () => {
  const { form, attachments } = await openForm('zubID=5')
  form.type = 'INSPECTION'
  // The type is already changed when the checklist is put back, so its subject has to be an
  // inspection and not the task it came from.
  attachments.part.put({ checklist: { quests: [{ quest: 'Lights off' }] } as never, before: undefined })
  expect(attachments.checklistApi.value).toMatchObject({
    subject: { type: 'INSPECTION' },
    noChecklist: false,
    checklist: { quests: [{ quest: 'Lights off' }] },
  })
})

it.each([
  ['a draft keeps', { isDraft: true }, [{ ID: 77 }]],
  ['a template leaves open', {}, []],
])("%s the zub's default category", async (_, options, category) => {
  const { form, apply } = await openForm('zubID=5')
  const { taskCategories } = await import('@/core/reference/typeTrees')
  // Makes 77 the default category, so that the same stored ID can be read as a choice or as a mere
  // default. A draft continues what was there and keeps it; a template leaves the category to be
  // chosen.
  vi.spyOn(taskCategories, 'getDefaultCategory').mockReturnValue(77)
  form.type = 'TASK'
  const source = toTemplate({ ID: 1, itemID: 2, itemType: 'task', zubID: 5, options })
  await apply({ type: 'TASK_TEMPLATE', isTemplate: 1, categoryID: 77, category: 'Other' }, source)
  expect(form.category).toMatchObject(category)
})
