/*
 * Runs the form controllers of formCases against canned answers and checks that what a member
 * enters outlives late answers, changes of template and the end of the app. openApp builds the
 * answers, logs in and adds the routes; openForm then goes to an address and mounts the controller
 * in a component that renders nothing. endApp takes a snapshot with keep, unmounts the form, puts
 * the snapshot into leftForms and opens the address again. Requests can be held back by sort, so a
 * test decides when their answers arrive. Modules with state are imported inside the tests, after
 * openApp, to get those of the present run.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import type { LeftForm } from '@/common/form/kept/leftForms'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'
import { recordOf } from '@/lib/collections/recordOf'
// Compiled here, so that it does not count against the first test's time.
import '@/calendar/form/useEventFormCtrl'
import '@/handbook/form/useArticleFormCtrl'
import '@/posts/form/usePostFormCtrl'
import '@/tasks/form/useTasksCreateCtrl'
import { formCases, type FormCase } from './formCases'

beforeEach(() => {
  // Kept forms and other stored state of one test must not turn up in the next.
  localStorage.clear()
  // Nobody answers a save here.
  vi.stubGlobal('alert', vi.fn())
})

/**
 * Differs from the stored item's "<p>Open</p>" and from OWN, so an expected text shows which
 * sources it came from and in which order.
 */
const TEMPLATE = '<p>Closed</p>'

/** What a form waits for, by the sort of request. */
const SORTS = {
  rights: ['user/rightInfo.json'],
  places: ['roomLocation/get', 'calendar/calendarList.json'],
  types: ['repairTypes/get', 'guestRequestTypes/get', 'tmToolTypes/get', 'tasks2/categories'],
  templates: ['templates/get.json', 'hidden'],
}
type Sort = keyof typeof SORTS
/**
 * Serves twice: as the order in which answers are released, and as the list that openApp searches
 * to find the sort of an endpoint.
 */
const forwards: Sort[] = ['rights', 'places', 'types', 'templates']

const node = (ID: number, more = {}) => ({ ID, zubID: 5, name: `Node ${ID}`, level: 1, l: 1, r: 4, ...more })
/**
 * One tree stands in for rooms, categories and types alike. Its child 61 is what PARTS names as
 * category and location, so a template that refers to 61 finds a node.
 */
const tree = node(60, { isPublic: 1, priority: 'low', children: [node(61, { level: 2, l: 2, r: 3 })] })
const may = { private: 1, public: 1, createOther: 1, write: 1, prepare: 1 }
const areas = ['task', 'tasks', 'repair', 'guest', 'complaints', 'news', 'idea', 'handover', 'handbook']
const person = { ID: 8, name: 'Ben', homezubID: 5 }

/**
 * The type TOOL1 ties this tool to the form case of that name, and its accessedType is among the
 * areas that get rights.
 */
const tool = { key: 'complaints', v2_tasks_type: 'TOOL1', baseCtrl: 'tmTool1', accessedType: 'complaints' }
const products = [
  'tasks2',
  'walkthroughs',
  'inspections',
  'calendar2',
  'news',
  'ideas',
  'handovers',
  'handbook',
]
const templates = ['tm', 'calendar', 'news', 'idea', 'handover', 'article'].map((kind) => `${kind}Templates`)
/**
 * Gives the zub entries such as defaultTaskTemplate: 3. That is the ID in the answer of
 * templates/get.json, which is why a new form of a kind with templates fills itself with TEMPLATE
 * before anybody chooses one.
 */
const kinds = ['Task', 'Walk', 'Inspection', 'Calendar', 'News', 'Idea', 'Handover', 'Article']
const zub = {
  ID: 5,
  products: [...products, ...templates],
  tmTools: [tool],
  ...Object.fromEntries(kinds.map((kind) => [`default${kind}Template`, 3])),
}

/** An item as the server has it, in the words of every kind. */
const item = ({ name, as }: FormCase, title: string, text: string, more = {}, file = 'leak.jpg') => {
  // The file name tells whose attachment it is: leak.jpg belongs to the stored item, plan.pdf to
  // the template's item.
  const attachements = [{ ID: 1, title: file, role: 'image' }]
  const words = { title, text, head: title, attachements }
  // The case's name is the type at first, but `more` is spread later and wins: for TASK, the
  // hidden item's type becomes TASK_TEMPLATE. The same words stand at the top and in
  // curentVersion, so either place gives the same title and text.
  const stored = { ID: 40, taskID: 40, dayID: 0, zubID: 5, type: name, isPublic: 1, readPublic: 1, ...words }
  return {
    success: true,
    attachements,
    [as]: { ...stored, curentVersion: { version: 1, ...words }, ...more },
  }
}

/**
 * The itemID 30 leads to the hidden item, so a form opened from this draft shows "Closed". A test
 * that wants the stored item's words overrides it with 40.
 */
const draftOf = ({ template }: FormCase) => ({
  ...{
    ID: 9,
    itemID: 30,
    itemType: template,
    zubID: 5,
    title: '',
    isDraft: true,
    createTime: 160,
    options: {},
  },
})

/** What a template can say, and need not. */
const PARTS = {
  categoryID: 61,
  locationID: 61,
  locExtra: 'Left door',
  catExtra: 'Loud',
  deactivateActivity: 5,
}
/**
 * These belong in the options of a template's record, whereas PARTS goes into the item that the
 * template points to. A test of all that a template brings needs both.
 */
const RULES = {
  ...recordOf(['timeUntilStart', 'timeUntilDeadline'], () => 600),
  daysUntilStart: 9,
  allDay: 1,
}

const ticketPaths = ['tasks', 'news', 'handover', 'article'].map((area) => `${area}/attachement/getTicket`)

type App = Awaited<ReturnType<typeof openApp>>

/** The requests of a sort are held back until `release`. */
async function openApp(one: FormCase, held: readonly Sort[] = []) {
  // A promise runs its executor at once, so letGo has a resolver for each held sort as soon as
  // gates is built. Releasing a sort that is not held does nothing.
  const letGo = new Map<Sort, () => void>()
  const gates = new Map(held.map((sort) => [sort, new Promise<void>((done) => letGo.set(sort, done))]))
  const server: Record<string, unknown> = {
    'zub.json': { success: true, zubs: { 5: zub } },
    'user/rightInfo.json': { success: true, rights: { 5: recordOf(areas, () => may) } },
    'roomLocation/get': { success: true, locations: { 5: tree } },
    'calendar/calendarList.json': { success: true, calendars: {} },
    'tasks2/categories': { success: true, categories: { 5: tree } },
    ...recordOf(['repairTypes/get', 'guestRequestTypes/get'], () => ({ success: true, types: { 5: tree } })),
    'tmToolTypes/get': { success: true },
    'handbook/categories': { success: true, categories: { 5: tree } },
    'ideas/categories.json': { success: true, categories: [{ ID: 3, zubID: 5, name: 'Kitchen' }] },
    'templates/get.json': {
      success: true,
      template: { ID: 3, itemID: 30, itemType: one.template, zubID: 5, title: '' },
    },
    'templates/drafts.json': { success: true, drafts: [[draftOf(one)]] },
    ...recordOf(['postWriteLock/lock', 'postWriteLock/unlock'], () => ({ success: true })),
    // A save begins with its ticket, and gets no further.
    ...recordOf(ticketPaths, () => noNetwork),
  }
  // Tasks, tools and appointments answer under "event" and mark a template by a type of its own
  // and isTemplate; the other kinds use the plain type TEMPLATE.
  const isOfFamily = one.as === 'event'
  const hidden = isOfFamily ? { type: `${one.name}_TEMPLATE`, isTemplate: 1 } : { type: 'TEMPLATE' }
  const template = item(one, 'Closed', TEMPLATE, hidden, 'plan.pdf')
  // This object is returned to the test as well. Requests look it up when they are answered, so a
  // test that assigns to app.stored changes what the server says from then on.
  const stored = item(one, 'Spa', '<p>Open</p>')
  const rich = item(one, 'Closed', TEMPLATE, { ...hidden, ...PARTS })
  // IDs from 30 to 39 are hidden items, whether given as a query or as a path: "taskID=31" and
  // "news.json/30" match, "news.json/40" does not.
  const isHidden = (path: string) => /taskID=3\d|\/3\d\b/.test(path)
  // For news this makes three endpoints, news.json/40, /30 and /31. The path tasks2/detail has no
  // 40 to replace, so the three rounds write the same key, and only the request's path tells the
  // items apart.
  for (const read of ['40', '30', '31'].map((ID) => one.read.replace('40', ID)))
    server[read] = ({ path }: { path: string }) =>
      isHidden(path) ? (path.includes('31') ? rich : template) : stored

  const holding = Object.entries(server).map(([endpoint, answer]) => {
    const respond = async (request: { path: string }) => {
      // A hidden item's read counts as part of the template, although its endpoint is also that of
      // stored items. Releasing "templates" therefore lets go both the template's record and its
      // item.
      const asked = isHidden(request.path) ? 'hidden' : endpoint
      // An endpoint that is in no sort, such as the read of the stored item, waits with the
      // rights. If the sort found is not held, there is no gate and the answer comes straight
      // away.
      await gates.get(forwards.find((sort) => SORTS[sort].includes(asked)) ?? 'rights')
      return typeof answer === 'function' ? (Reflect.apply(answer, null, [request]) as unknown) : answer
    }
    // Only endpoints that may have to wait are wrapped; the others, noNetwork among them, go on as
    // they are. The test for 30 catches reads like news.json/30, which SORTS does not list by
    // path.
    const isHeld = held.some((sort) => SORTS[sort].includes(endpoint)) || endpoint.includes('30')
    return [endpoint, isHeld || endpoint === one.read ? respond : answer] as const
  })
  const app = await freshApp(Object.fromEntries(holding))
  await app.logIn()
  // Turns the sample addresses into route patterns once the query is cut off: /tasks/create/5
  // becomes /tasks/create/:zubID, /tasks/edit/40/0 becomes /tasks/edit/:taskID/:dayID. The
  // component can be empty because openForm mounts the controller itself.
  for (const path of [one.create, one.edit].map((address) => address.replace(/\?.*/, '')))
    app.router.addRoute({
      path: path
        .replace(/\/5$/, '/:zubID')
        .replace(/\/40$/, one.as === 'article' ? '/:articleID' : '/:id')
        .replace(/\/40\/0$/, '/:taskID/:dayID'),
      component: {},
    })
  return { ...app, stored, release: (sort: Sort) => letGo.get(sort)?.() }
}

/**
 * The navigation has to be complete before the mount, so that the controller finds its route when
 * it is set up.
 */
async function openForm(one: FormCase, { router }: App, address: string) {
  await router.push(address)
  const setup = await one.open()
  // The controller runs inside a component's setup, where Vue's lifecycle hooks work. Wrapping it
  // as `ctrl` matters too: Vue unwraps only the refs at the top level of what setup returns, so
  // those inside the controller still need `.value`.
  const screen = mount(defineComponent({ setup: () => ({ ctrl: setup() }), render: () => null }))
  onTestFinished(() => screen.unmount())
  const { ctrl } = screen.vm
  // Polls until loading is over and fails the test if that takes too long. It must not be awaited
  // while a held sort still blocks the form.
  return { screen, ctrl, whenFilled: () => vi.waitUntil(() => !ctrl.frame.start.isLoading.value) }
}

const textOf = ({ as }: FormCase) => (as === 'event' ? 'body' : 'text')
const titleOf = ({ as }: FormCase) => (as === 'event' ? 'headline' : 'title')
const OWN = '<p>Ask Mara</p>'

// Eleven cases in two orders make 22 tests. toReversed gives a copy, so `forwards` keeps its order
// for the lookup in openApp.
test.each(formCases.flatMap((one) => [forwards, forwards.toReversed()].map((order) => ({ ...one, order }))))(
  '$name: what is entered stays while answers come late, $order.0 first',
  async ({ order, ...one }) => {
    const app = await openApp(one, order)
    const { ctrl, whenFilled } = await openForm(one, app, one.create)
    // The text is left out here because a template may put its own in front at any step; it is
    // compared once, at the end.
    const entered = { ...one.entered, [titleOf(one)]: 'Pool', recipientList: [person] }
    Object.assign(ctrl.form, entered, { [textOf(one)]: OWN })
    for (const sort of order) {
      app.release(sort)
      // One turn of the timer queue lets the released answer's promise callbacks run, so that the
      // check sees the form after them.
      await new Promise((resolve) => setTimeout(resolve))
      expect(ctrl.form).toMatchObject(entered)
    }
    await whenFilled()
    // A template's text stands above the member's.
    expect(ctrl.form).toMatchObject({ ...entered, [textOf(one)]: (one.template ? TEMPLATE : '') + OWN })
  },
)

test.each(formCases.filter(({ template }) => template))(
  '$name: a template that is chosen early comes once, leaves what is entered after the choice, and is waited for',
  async (one) => {
    const app = await openApp(one, ['types', 'templates'])
    const { ctrl, whenFilled } = await openForm(one, app, one.create)
    Object.assign(ctrl.form, { [titleOf(one)]: 'Bar', [textOf(one)]: OWN })
    // Not awaited yet: the answer is held, so waiting here would never end. The title was entered
    // before this choice and gives way to "Closed", while the recipients are entered after it and
    // have to stay.
    const choosing = ctrl.frame.templates.switchTemplate(3)
    Object.assign(ctrl.form, { recipientList: [person] })
    const { pageHeader } = await import('@/shell/header/pageHeader')
    const { action } = pageHeader.state
    // Sends while the template is still on its way. The form has to report "waiting" instead of
    // going out half filled, and the send is awaited only after both sorts are released.
    const sending = action && action.run()
    const { openForms } = await import('@/ui/fields/openForms')
    expect([...openForms][0]?.phase).toBe('waiting')
    app.release('types')
    app.release('templates')
    await Promise.all([choosing, whenFilled(), sending])
    // TEMPLATE is expected once, although template 3 is both the zub's default and the one chosen.
    const chosen = { [titleOf(one)]: 'Closed', [textOf(one)]: TEMPLATE + OWN }
    expect(ctrl.form).toMatchObject({ ...chosen, recipientList: [person] })
  },
)

test('photos that are taken before the form is filled, or meanwhile, are in it', async () => {
  const [one] = formCases
  // Satisfies the type checker, for which the first element of an array may be undefined.
  if (!one) return
  const app = await openApp(one, ['templates'])
  const { queueFile } = await import('@/core/files/cameraQueue')
  queueFile('file:///photo.jpg')
  const { ctrl, whenFilled } = await openForm(one, app, one.create)
  const photo = { file: 'file:///photo.jpg' }
  expect(await keep()).toMatchObject({ files: { unsent: [photo] } })
  // The camera is open while the template comes.
  const { uploadApi } = ctrl
  app.release('templates')
  await whenFilled()
  // Goes through the uploadApi fetched before the template came, so filling the form must not cut
  // that object off from the form's files.
  uploadApi.attach('file:///next.jpg')
  expect(await keep()).toMatchObject({ files: { unsent: [photo, { file: 'file:///next.jpg' }] } })
})

/** What the phone writes down of the form, now and then. */
async function keep() {
  const { openForms } = await import('@/ui/fields/openForms')
  // The trip through JSON leaves only what can be written to storage and detaches the snapshot
  // from the live form. Without an open form there is nothing to parse, and the test fails here.
  const state = JSON.stringify([...openForms][0]?.keep?.())
  // The ID "k" is what endApp asks for with reopened=k; the two have to agree.
  return { ...(JSON.parse(state) as LeftForm), ID: 'k', run: 'r', title: '', words: 'Ask Mara' }
}

/** The phone ends the app, and the member opens what was left. */
async function endApp(
  one: FormCase,
  app: App,
  screen: { unmount: () => void },
  address: string,
  update = (left: LeftForm) => left,
) {
  const { leftForms } = await import('@/common/form/kept/leftForms')
  // Has to come before the unmount, while keep can still find the form among openForms.
  const left = update(await keep())
  screen.unmount()
  // Set after the unmount, so that the list holds exactly this entry, whatever the unmount did to
  // it.
  leftForms.value = [left]
  // Joins with "&" or "?" as needed: /tasks/create/5?type=TASK&reopened=k, but
  // /news/create/5?reopened=k. The app's modules and router are the same as before; only the form
  // is new.
  const next = await openForm(one, app, `${address}${address.includes('?') ? '&' : '?'}reopened=k`)
  return { ...next, leftForms }
}

test.each(formCases)('$name: a new one is as it was after the end of the app', async (one) => {
  const app = await openApp(one)
  const before = await openForm(one, app, one.create)
  await before.whenFilled()
  Object.assign(before.ctrl.form, one.entered, { recipientList: [person] })
  // Compared as strings, so even a changed order of the fields would show.
  const form = JSON.stringify(before.ctrl.form)
  const { ctrl, whenFilled, leftForms } = await endApp(one, app, before.screen, one.create)
  // There is nothing to wait for.
  expect(JSON.stringify(ctrl.form)).toBe(form)
  await whenFilled()
  expect(JSON.stringify(ctrl.form)).toBe(form)
  // A kept form that was taken up again must not be offered a second time.
  expect(leftForms.value).toEqual([])
})

test('what an earlier version has kept in a field that is gone can still be read', async () => {
  const [one] = formCases
  if (!one) return
  const app = await openApp(one)
  const before = await openForm(one, app, one.create)
  await before.whenFilled()
  Object.assign(before.ctrl.form, { [titleOf(one)]: 'Pool', recipientList: [person] })
  const { ctrl, whenFilled, leftForms } = await endApp(one, app, before.screen, one.create, (left) => {
    // Renames the title's key in the kept state, quotes included so that only the whole name
    // matches. The form then has no field for "caption": its title stays empty, and the words
    // remain in leftForms to be read.
    const state = JSON.stringify(left.state).replaceAll(`"${titleOf(one)}"`, '"caption"')
    return { ...left, state: JSON.parse(state) as LeftForm['state'] }
  })
  await whenFilled()
  expect(ctrl.form).toMatchObject({ [titleOf(one)]: '', recipientList: [person] })
  expect(leftForms.value).toMatchObject([{ kind: 'words', words: 'Ask Mara' }])
})

test.each(formCases.filter(({ template }) => template))(
  '$name: a chosen template that has not come before the end of the app comes after it',
  async (one) => {
    const app = await openApp(one, ['templates'])
    const before = await openForm(one, app, one.create)
    Object.assign(before.ctrl.form, { [titleOf(one)]: 'Bar' })
    // Left unawaited, since its answer is held until after the form is opened again.
    void before.ctrl.frame.templates.switchTemplate(3)
    const { ctrl, whenFilled } = await endApp(one, app, before.screen, one.create)
    app.release('templates')
    await whenFilled()
    // "Bar" stays here, as part of what was kept, and the template still adds its text.
    expect(ctrl.form).toMatchObject({ [titleOf(one)]: 'Bar', [textOf(one)]: TEMPLATE })
    expect(ctrl.frame.templates.template.value).toMatchObject({ ID: 3 })
  },
)

test.each(formCases.filter(({ template }) => template))(
  '$name: a draft that was continued elsewhere comes back as it is there, and what was left here can be read',
  async (one) => {
    const app = await openApp(one)
    const { leftForms } = await import('@/common/form/kept/leftForms')
    const { reopenLeft } = await import('@/common/form/kept/keptForms')
    // Older than the server's copy of the draft, whose createTime is 160. This difference is what
    // marks the draft as continued elsewhere.
    const draft = { ...draftOf(one), createTime: 100 }
    const state = { fields: { [titleOf(one)]: 'Old' }, before: {} }
    const left = { kind: 'form', ID: 'k', run: 'r', title: '', words: 'Old', draft, state } as never
    leftForms.value = [left]
    await reopenLeft(left)
    // The navigation may follow later than reopenLeft, so the query is polled. The ID is then used
    // in a create address for openForm.
    const draftIntentID = await vi.waitUntil(() => app.router.currentRoute.value.query.draftIntentID)
    const address = `${one.create}${one.create.includes('?') ? '&' : '?'}draftIntentID=${String(draftIntentID)}`
    const { ctrl, whenFilled } = await openForm(one, app, address)
    await whenFilled()
    expect(ctrl.form).toMatchObject({ [titleOf(one)]: 'Closed' })
    expect(leftForms.value).toMatchObject([{ kind: 'words', words: 'Old' }])
  },
)

test.each(formCases.filter(({ template }) => template))(
  '$name: templates that are chosen for a continued draft leave the words and files of that',
  async (one) => {
    const app = await openApp(one)
    const { quivoraIntent } = await import('@/shell/intents/quivoraIntent')
    // With itemID 40 the draft's content is the stored item: "<p>Open</p>" and leak.jpg.
    const intent = quivoraIntent.create('editDraft', { draft: { ...draftOf(one), itemID: 40 } as never })
    const address = `${one.create}${one.create.includes('?') ? '&' : '?'}draftIntentID=${intent.id}`
    const { ctrl, whenFilled } = await openForm(one, app, address)
    await whenFilled()
    // The server answers both IDs with the same template. After the second choice the text must
    // still hold TEMPLATE once, so the earlier template's text has to be taken out first. The
    // template's plan.pdf is not attached but named in an alert.
    for (const templateID of [3, 4]) {
      await ctrl.frame.templates.switchTemplate(templateID)
      expect(ctrl.form).toMatchObject({ [textOf(one)]: `${TEMPLATE}<p>Open</p>` })
      expect(ctrl.uploadApi.visible).toMatchObject([{ title: 'leak.jpg' }])
      expect(vi.mocked(alert).mock.lastCall?.[0]).toContain('plan.pdf')
    }
  },
)

test.each(formCases.filter(({ template }) => template))(
  '$name: with a template that was chosen by mistake goes all that it has brought',
  async (one) => {
    // Forms may hold times reckoned from now, so the three rounds need the same clock. Only Date
    // is faked, because whenFilled polls with real timers.
    vi.useFakeTimers({ toFake: ['Date'] })
    onTestFinished(() => void vi.useRealTimers())
    const app = await openApp(one)
    // Its item 31 carries PARTS and its options are RULES, so this template fills far more fields
    // than template 3 does.
    const rich = { ...draftOf(one), ID: 4, itemID: 31, isDraft: false, options: RULES }
    const forms: object[] = []
    const now = Date.now()
    for (const after of ['no mistake', 'a mistake', 'a mistake and the end of the app']) {
      vi.setSystemTime(now)
      let form = await openForm(one, app, one.create)
      await form.whenFilled()
      // Passes the template's whole record where the other tests pass an ID; the server's
      // templates/get.json would answer with template 3 only.
      if (after !== 'no mistake') await form.ctrl.frame.templates.switchTemplate(rich as never)
      if (after.endsWith('app')) form = await endApp(one, app, form.screen, one.create)
      await form.whenFilled()
      await form.ctrl.frame.templates.switchTemplate(3)
      // Copied before the unmount, so that the comparison has plain data rather than a live form.
      forms.push(JSON.parse(JSON.stringify(form.ctrl.form)) as object)
      form.screen.unmount()
    }
    expect(forms[1]).toEqual(forms[0])
    expect(forms[2]).toEqual(forms[0])
  },
)

test.each(formCases)('$name: an edit comes back with what others have saved since', async (one) => {
  const app = await openApp(one)
  const before = await openForm(one, app, one.edit)
  await before.whenFilled()
  expect(before.ctrl.form).toMatchObject({ [titleOf(one)]: 'Spa' })
  // The member thinks better of the title.
  Object.assign(before.ctrl.form, { [titleOf(one)]: 'Pool', [textOf(one)]: OWN })
  // The result is not needed. The call makes the form write itself down while the title is "Pool",
  // before the title goes back to "Spa".
  await keep()
  Object.assign(before.ctrl.form, { [titleOf(one)]: 'Spa' })
  // The title ends as it was loaded, so it does not count as an edit and the server's "Spa and
  // pool" wins. The text did change and stays the member's.
  Object.assign(app.stored, item(one, 'Spa and pool', '<p>Open</p>'))
  const { ctrl, whenFilled, leftForms } = await endApp(one, app, before.screen, one.edit)
  await whenFilled()
  expect(ctrl.form).toMatchObject({ [titleOf(one)]: 'Spa and pool', [textOf(one)]: OWN })
  expect(leftForms.value).toEqual([])
})

const caseOf = (name: string) => formCases.filter((one) => one.name === name)

test.each(caseOf('TOOL1'))(
  "one guest's complaint that gives way to another form is there for whoever comes back, and in no fresh one",
  async (one) => {
    const app = await openApp(one)
    const first = await openForm(one, app, one.create)
    await first.whenFilled()
    Object.assign(first.ctrl.form, { headline: 'Pool' })
    const { openForms } = await import('@/ui/fields/openForms')
    ;[...openForms][0]?.giveWay()
    const { appHistory } = await import('@/core/navigation/appHistory')
    // Read before the next form is opened, since that navigation moves the history on.
    const wayBack = appHistory.get(-1)
    first.screen.unmount()

    const fresh = await openForm(one, app, one.create)
    await fresh.whenFilled()
    expect(fresh.ctrl.form).toMatchObject({ headline: '' })
    fresh.screen.unmount()
    const { ctrl } = await openForm(one, app, wayBack ?? '')
    // Checked without waiting: the complaint has to be there as soon as the form is mounted.
    expect(ctrl.form).toMatchObject({ headline: 'Pool' })
  },
)

test.each(caseOf('article'))(
  'what was written for an article that is under revision by now can be read',
  async (one) => {
    const app = await openApp(one)
    const before = await openForm(one, app, one.edit)
    await before.whenFilled()
    Object.assign(before.ctrl.form, { text: OWN })
    const pendingVersion = { version: 2, title: 'Spa', text: '', createrID: 8, approval: 'pending' }
    // The revision appears only after the form was opened and edited. The words are then left to
    // be read, without the state that a form would need to be filled from them.
    Object.assign(app.stored, item(one, 'Spa', '<p>Open</p>', { pendingVersion }))
    const { whenFilled, leftForms } = await endApp(one, app, before.screen, one.edit)
    await whenFilled()
    expect(leftForms.value).toMatchObject([{ words: 'Ask Mara' }])
    expect(leftForms.value[0]).not.toHaveProperty('state')
  },
)
