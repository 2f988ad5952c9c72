/*
 * Tests the controller of the create and edit form against a table of server answers. Each test
 * opens an address with `openForm`, which logs in, goes there, mounts the controller in a
 * component without output and waits for the start to end. It then acts on `ctrl` and checks its
 * state or the bodies of the requests that went out. The table stays in use after the start, so a
 * test can replace an answer in it, and `held` decides when an answer arrives.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'
import { recordOf } from '@/lib/collections/recordOf'
// Compiled here, so that it does not count against the first test's time.
import './useTasksCreateCtrl'

/**
 * Two trees are in play: `topics` holds the categories of the tool, and `causes` the choices of
 * its `cause` field.
 */
const complaints = {
  key: 'complaints',
  v2_tasks_type: 'TOOL1',
  baseCtrl: 'tmTool1',
  titleDetail: 'Complaint',
  categoryTreeKey: 'topics',
  additionalFields: [
    { name: 'guest', type: 'string' },
    { name: 'cause', type: 'tree', meta: { key: 'causes' } },
  ],
}

/**
 * Answers both the reading and the saving of the tool's item. `cause` comes as JSON text with its
 * IDs as strings, which the form has to turn into numbers.
 */
const detail = {
  success: true,
  event: {
    taskID: 3,
    dayID: 0,
    zubID: 5,
    type: 'TOOL1',
    title: 'Noise',
    isPublic: 1,
    categoryID: 40,
    category: 'Bar',
    realRecipients: { user: [7] },
    options: { finishType: 0 },
    additionalFields: { guest: 'Ms Okafor', cause: '[{"treeID":"2","ID":"12"}]' },
  },
}

/**
 * Task 3 on day 0, the key that `detail` carries. The address names no zub, so that comes from the
 * item.
 */
const EDIT = '/tmTool/complaints/edit/3/0'

// The tests share one local storage, and what one of them keeps there must not fill the next form.
beforeEach(() => localStorage.clear())

/** Zub 5 has the complaints tool, zub 2 another tool for the same kind of item, and zub 9 none. */
async function openForm(address: string, answers: Record<string, unknown> = {}) {
  // `answers` is spread last, so a test replaces a whole answer by its path; the two are not
  // merged.
  const server: Record<string, unknown> = {
    'zub.json': {
      success: true,
      zubs: {
        2: { ID: 2, products: [], tmTools: [{ ...complaints, key: 'praise' }] },
        5: { ID: 5, products: [], tmTools: [complaints] },
        9: { ID: 9, products: [] },
      },
    },
    'user/rightInfo.json': { success: true, rights: {} },
    ...recordOf(
      ['roomLocation/get', 'tmToolTypes/get', 'postWriteLock/lock', 'postWriteLock/unlock'],
      () => ({
        success: true,
      }),
    ),
    'tasks2/detail': detail,
    'tmTool1/edit': detail,
    ...answers,
  }
  // The same object is returned as `server`, which is how later changes to it reach the app.
  const app = await freshApp(server)
  await app.logIn()
  const tool = ['/tmTool/:toolName/create/:zubID', '/tmTool/:toolName/edit/:taskID/:dayID']
  const repair = ['/repair/create/:zubID/:type', '/repair/edit/:taskID/:dayID/:type']
  // Only the paths and their parameters matter here, so an empty component will do.
  for (const path of [...tool, ...repair]) app.router.addRoute({ path, component: {} })
  await app.router.push(address)

  const { useTasksCreateCtrl } = await import('./useTasksCreateCtrl')
  // The controller reads the route while it is set up, so the address has to be in place before
  // this mount.
  const screen = mount(defineComponent({ setup: () => ({ ctrl: useTasksCreateCtrl() }), render: () => null }))
  onTestFinished(() => screen.unmount())
  const { ctrl } = screen.vm
  // This waits for the start alone. Further fields are loaded on their own, and tests that need
  // them wait for those as well.
  await vi.waitUntil(() => !ctrl.frame.start.isLoading.value)
  return { ...app, ctrl, server }
}

// A `type` in the query does not make up for a missing tool. Zub 2 does have a `TOOL1`, but under
// the key `praise`, so the address with `complaints` stays closed there.
test.each([
  ['/tmTool/complaints/create/5', true],
  ['/tmTool/complaints/create/9?type=TOOL1', false],
  ['/tmTool/complaints/create/2?type=TOOL1', false],
  ['/tmTool/unknown/create/5', false],
  ['/tmTool/unknown/create/5?type=TOOL1', false],
  ['/tmTool/unknown/edit/3/0?type=TOOL1', false],
])('%s opens a form: %s', async (address, opens) => {
  const { ctrl, router } = await openForm(address)
  expect(ctrl.frame.isShown.value).toBe(opens)
  // A form that may not start leads to `/home`, which is what `listPath` gives without `canStart`.
  expect(router.currentRoute.value.fullPath).toBe(opens ? address : '/home')
})

// The text belongs to the root of the tree, so it holds for a task without a category too. Where
// `categoryRequired` is set and none is chosen, the form does not fill it in and the body stays
// empty.
test.each([
  ['with what is said of all of them', false, 'Which room?'],
  ['without a text where the hotel asks for their category', true, ''],
])('new tasks begin %s', async (_, categoryRequired, body) => {
  const root = { ID: 1, name: 'Tasks', level: 1, additionalFields: { defaultText: 'Which room?' } }
  const { ctrl } = await openForm('/tasks/create?zubID=5', {
    'zub.json': { success: true, zubs: { 5: { ID: 5, products: [], taskForm: { categoryRequired } } } },
    'tasks2/categories': { success: true, categories: { 5: root } },
  })
  expect(ctrl.form.body).toBe(body)
})

// The start has to end in both cases with a failure that can be shown, not with an empty form that
// could be saved over the item.
test.each([
  ['no network', noNetwork],
  ['a refusal', { success: false }],
])('an edit whose item meets %s shows the failure, and fills at the next try', async (_, failure) => {
  const { ctrl, server } = await openForm(EDIT, { 'tasks2/detail': failure })
  expect(ctrl.frame.start.failure.value).toBeDefined()
  expect(ctrl.frame.isShown.value).toBe(false)

  // The next request finds this answer, so `reload` needs no new form.
  server['tasks2/detail'] = detail
  await ctrl.frame.start.reload()
  expect(ctrl.frame.isShown.value).toBe(true)
  expect(ctrl.form.headline).toBe('Noise')
})

// With `tmToolTypes/get` failing there is no tree to look up category 40 or cause 12 in. Both must
// come from the stored item, or saving would wipe them.
test("an edit keeps a tool's stored values although its trees cannot be read", async () => {
  const { ctrl, requestsTo } = await openForm(EDIT, { 'tmToolTypes/get': noNetwork })
  await ctrl.submit()
  expect(requestsTo('tmTool1/edit')[0]?.body).toMatchObject({
    basicData: {
      categoryID: 40,
      additionalFields: [
        { name: 'guest', value: 'Ms Okafor' },
        { name: 'cause', value: [{ treeID: 2, ID: 12 }] },
      ],
    },
  })
})

// Topic 2 proposes 20 and topic 3 proposes nothing. Untouched, the amount goes from 20 to null; an
// entered 35 outlasts both changes.
test.each([
  [undefined, [20, null]],
  [35, [35, 35]],
])(
  'a compensation that a type has proposed goes with the type, unless the member has said %s',
  async (own, amounts) => {
    // On a topic `additionalFields` maps field names to default values, unlike the list of
    // declarations that the tool has under the same name.
    const topic = (ID: number, additionalFields = {}) => ({
      ID,
      name: `Topic ${ID}`,
      level: 2,
      additionalFields,
    })
    const children = [topic(2, { amount: 20 }), topic(3)]
    const tool = { ...complaints, additionalFields: [{ name: 'amount', type: 'number' }] }
    const { ctrl } = await openForm('/tmTool/complaints/create/5', {
      'zub.json': { success: true, zubs: { 5: { ID: 5, products: [], tmTools: [tool] } } },
      'tmToolTypes/get': { success: true, types: { 5: { ID: 1, name: 'Topics', level: 1, children } } },
    })
    const { entriesOf } = await import('./model/entries')
    const amountWith = (ID: number) => {
      ctrl.setCategory(entriesOf(ctrl.kind.tree, ID))
      return ctrl.form.additionalFields[0]?.value
    }
    // Comes before the first category is set, so neither of the two changes may replace it.
    if (own) ctrl.setToolFields(ctrl.form.additionalFields.map((field) => ({ ...field, value: own })))
    // The order counts: the second amount shows what is left once topic 2 has been given up for
    // topic 3.
    expect([2, 3].map(amountWith)).toEqual(amounts)
  },
)

/**
 * A promise that the test settles itself. The function given to `Promise` runs at once, so
 * `resolve` is already the real one when it is returned.
 */
function held() {
  let resolve: (answer: unknown) => void = () => undefined
  const answer = new Promise<unknown>((settle) => (resolve = settle))
  return { answer, resolve }
}

/** A repair type whose data type asks which lift it is. */
function liftRepairs(late: { fields?: unknown; item?: unknown } = {}) {
  const lift = { ID: 3, name: 'Lift', level: 2, dataTypeID: 8 }
  const which = { ID: 1, name: 'Which lift', fieldType: 'string', isRequired: 'Y' }
  const order = { taskID: 3, dayID: 0, zubID: 5, type: 'REPAIR', title: 'Stuck', isPublic: 1 }
  // The pool ID matters: `useCustomFields` asks for stored values only if the item has one.
  const event = {
    ...order,
    categoryID: 3,
    dataTypeID: 8,
    customFieldPoolID: 6,
    realRecipients: { user: [7] },
  }
  // The answers written as functions look at `late` when they are called, so a test can still
  // change it after the form has opened.
  return {
    'user/rightInfo.json': { success: true, rights: { 5: { repair: { private: 1, createOther: 1 } } } },
    'repairTypes/get': { success: true, types: { 5: { ID: 1, name: 'Hotel', level: 1, children: [lift] } } },
    'customField/dataTypeInfo/8': () =>
      late.fields ?? { success: true, dataTypeInfo: { ID: 8, name: 'Lift', customFields: [which] } },
    'customField/listCustomFieldValues': {
      success: true,
      customFieldValuesList: [{ customFieldID: 1, stringValue: 'Service' }],
    },
    'tasks2/detail': () => late.item ?? { success: true, event },
    'tasks2/edit': { success: true, event },
  }
}

test.each([
  ['are on their way', true],
  ['cannot be read', false],
])('nothing is sent without the required fields of a type that %s', async (_, arrive) => {
  const fields = held()
  const answers = liftRepairs({ fields: fields.answer })
  const { ctrl, requestsTo } = await openForm('/repair/create/5/REPAIR?categoryID=3', answers)
  const { user } = await import('@/core/session/user')
  // `errors` is compared as a whole below, so the recipient is settled here and only the further
  // fields are left to complain about.
  ctrl.setReach({ recipientList: [user.get()], public: 1 })
  // Not awaited yet: the submit has to wait by itself for fields that are still being read.
  const sending = ctrl.submit()
  await vi.waitUntil(() => requestsTo('customField/dataTypeInfo/8').length)
  const field = { ID: 1, name: 'Which lift', fieldType: 'string', isRequired: 'Y' }
  fields.resolve(
    arrive
      ? { success: true, dataTypeInfo: { ID: 8, name: 'Lift', customFields: [field] } }
      : { success: false },
  )
  await sending
  // Fields that arrive are empty though required. If they do not arrive, nobody can tell what is
  // required, so the failure itself blocks the sending.
  expect(ctrl.errors).toEqual({
    fields: arrive ? 'This field is required!' : 'The further fields of this type could not be loaded.',
  })
  expect(requestsTo('tasks2/edit')).toEqual([])
})

test('rights that cannot be read yet choose nobody as the recipient, and demand what they do once they are there', async () => {
  const answers = { ...liftRepairs(), 'user/rightInfo.json': noNetwork }
  const { ctrl, server } = await openForm('/repair/create/5/REPAIR', answers)
  // `enforceRights` returns early while the rights are unresolved. Taking them for missing rights
  // would put the user in here too soon.
  expect(ctrl.form.recipientList).toEqual([])

  server['user/rightInfo.json'] = { success: true, rights: {} }
  // Coming back online has the rights read again. Empty rights do not allow creating for others,
  // so the user becomes the recipient.
  window.dispatchEvent(new Event('online'))
  const { user } = await import('@/core/session/user')
  await vi.waitUntil(() => ctrl.form.recipientList.length)
  expect(ctrl.form.recipientList).toEqual([user.get()])
})

test('what stands in the fields of a type outlasts a moment without a type, as when a form is put back', async () => {
  const { ctrl } = await openForm('/repair/create/5/REPAIR?categoryID=3', liftRepairs())
  const fieldsAre = (count: number) => vi.waitUntil(() => ctrl.customFields.fields.length === count)
  await fieldsAre(1)
  ctrl.form.customFields = ctrl.form.customFields.map((field) => ({ ...field, value: 'Service' }))
  const { category } = ctrl.form
  // Written straight to the form, past `setCategory`, as when a whole form is put back. No type is
  // known now, so `fields` is empty while `form.customFields` keeps its value.
  ctrl.form.category = []
  await fieldsAre(0)
  // Gives the load for "no type" time to finish, since its result is what could wipe the fields.
  await new Promise((done) => setTimeout(done))
  ctrl.form.category = category
  await fieldsAre(1)
  // The fields are filled in afresh for the type, yet the entered value wins over the empty one.
  expect(ctrl.form.customFields).toMatchObject([{ name: 'cf_1', value: 'Service' }])
})

test('an edit with further fields asks what has changed in one round, and keeps what others have stored', async () => {
  const late: { item?: unknown } = {}
  const answers = liftRepairs(late)
  const { ctrl, requestsTo, server } = await openForm('/repair/edit/3/0/REPAIR', answers)
  await vi.waitUntil(() => ctrl.customFields.fields.length)
  expect(ctrl.customFields.fields[0]?.value).toBe('Service')

  const item = held()
  // From here on the item's second reading hangs until the test resolves it.
  late.item = item.answer
  server['customField/listCustomFieldValues'] = {
    success: true,
    customFieldValuesList: [{ customFieldID: 1, stringValue: 'Guest' }],
  }
  // The only change of the member's own. The further field stays untouched, so a colleague's value
  // may take its place.
  ctrl.form.headline = 'Stuck again'
  const sending = ctrl.submit()
  // One request came from opening the form, the second from the submit. It goes out while the item
  // is still held back, which proves that the two do not wait for each other.
  await vi.waitUntil(() => requestsTo('customField/listCustomFieldValues').length === 2)
  item.resolve(liftRepairs()['tasks2/detail']())
  await sending
  // Catching up reads only the values again and reuses the data type that is already there.
  expect(requestsTo('customField/dataTypeInfo/8')).toHaveLength(1)
  expect(requestsTo('tasks2/edit')[0]?.body).toMatchObject({
    dataTypeID: 8,
    customFieldsValues: [{ customFieldID: 1, stringValue: 'Guest' }],
  })
})

// The category stays 3 in all three cases, so the stored data type 8 counts, whatever the tree now
// says: nothing, no data type, or 9.
test.each<[string, children: object[]]>([
  ['has been deleted', []],
  ['has no further fields by now', [{ ID: 3, name: 'Lift', level: 2 }]],
  ['has others by now', [{ ID: 3, name: 'Lift', level: 2, dataTypeID: 9 }]],
])('an edit shows and keeps what was answered for a type that %s', async (_, children) => {
  const { ctrl, requestsTo } = await openForm('/repair/edit/3/0/REPAIR', {
    ...liftRepairs(),
    'repairTypes/get': { success: true, types: { 5: { ID: 1, name: 'Hotel', level: 1, children } } },
  })
  await vi.waitUntil(() => ctrl.customFields.fields.length)
  expect(ctrl.customFields.fields).toMatchObject([{ label: 'Which lift', value: 'Service' }])
  ctrl.form.headline = 'Stuck again'
  await ctrl.submit()
  expect(requestsTo('tasks2/edit')[0]?.body).toMatchObject({
    basicData: { categoryID: 3 },
    dataTypeID: 8,
    customFieldsValues: [{ customFieldID: 1, stringValue: 'Service' }],
  })
})

test('an edit keeps what others save while its checklist is stored on a slow line', async () => {
  const { event } = liftRepairs()['tasks2/detail']() as { event: object }
  // `more` is spread after `event`, so it can stand for what a colleague has changed on the item
  // itself.
  const itemWith = (ID: number, quests: object[], more = {}) => {
    const list = { ID: 1, title: '', role: 'checklist', item: { ID, quests } }
    return { success: true, event: { ...event, ...more, attachements: [list] } }
  }
  const first = [
    { ID: 1, quest: 'Doors' },
    { ID: 2, quest: 'Lights' },
  ]
  const late: { item?: unknown } = { item: itemWith(9, first) }
  // `formerQuestID` links each quest to the one it replaces: 3 follows 1 unchanged, and 4 follows
  // 2 with a new text.
  const colleagues = [
    { ID: 3, formerQuestID: 1, quest: 'Doors' },
    { ID: 4, formerQuestID: 2, quest: 'Lamps' },
  ]
  vi.stubGlobal('alert', vi.fn())
  // Only the date is faked. Real timers go on running, and `waitUntil` needs them.
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const { ctrl, requestsTo } = await openForm('/repair/edit/3/0/REPAIR', {
    ...liftRepairs(late),
    'zub.json': { success: true, zubs: { 5: { ID: 5, products: ['tmChecklists'] } } },
    'tm2/checklists/save/9': () => {
      // While list 9 is being saved, nine seconds pass and a colleague's list 10 takes its place,
      // along with a changed `isPublic`.
      vi.advanceTimersByTime(9000)
      late.item = itemWith(10, colleagues, { isPublic: 0 })
      return { success: true, checklist: { ID: 11, quests: [] } }
    },
    'tm2/checklists/save/10': { success: true, checklist: { ID: 12, quests: [] } },
    'tasks/attachement/getTicket': { success: true, ticket: 't' },
    'tasks/attachement/addRef': { success: true, files: [{ ID: 2, title: '', role: 'checklist' }] },
  })
  const [doors] = ctrl.checklistApi?.checklist.quests ?? []
  Object.assign(doors ?? {}, { quest: 'Gates' })
  ctrl.checklistApi?.addQuest('Locks')
  await ctrl.submit()
  expect(requestsTo('tasks2/edit')[0]?.body).toMatchObject({ basicData: { isPublic: 0 } })
  // The last reference must name list 12, the result of the second save, and not 11 from the
  // first.
  expect(requestsTo('tasks/attachement/addRef').at(-1)?.body).toMatchObject({ item: { ID: 12 } })
  // A merge of both sides: `Gates` is the member's change to quest 1, now 3, `Lamps` is the
  // colleague's, and `Locks` is new and so has no ID.
  expect(requestsTo('tm2/checklists/save/10')[0]?.body).toMatchObject({
    quests: [{ ID: 3, quest: 'Gates' }, { ID: 4, quest: 'Lamps' }, { quest: 'Locks' }],
  })
})
