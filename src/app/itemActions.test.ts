/*
 * Mounts the real screens on a fake server and checks that actions which ask first send their
 * request only after the right answer. Each entry of cases describes a screen, the control to tap
 * and what each answer sends. ask opens the screen, taps and returns with the question still open;
 * the tests then answer it. The first test tries every button and Back, the second holds the
 * server's answer back while the member goes elsewhere. The logged-in user is 7 throughout, which
 * is why that ID recurs in the records and expected bodies.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent, h, type Component } from 'vue'
import ClusterDialog from '@/analytics/clusters/ClusterDialog.vue'
import ReportScheduling from '@/analytics/reports/area/ReportScheduling.vue'
import ReportDetailScreen from '@/analytics/reports/detail/ReportDetailScreen.vue'
import AssetDetailScreen from '@/assets/detail/AssetDetailScreen.vue'
import EditMeasurementSheet from '@/assets/measurements/EditMeasurementSheet.vue'
import SmartTagsCard from '@/assets/tags/SmartTagsCard.vue'
import EventDetailScreen from '@/calendar/detail/EventDetailScreen.vue'
import { toAsset } from '@/common/assets/assetRecord'
import DraftsScreen from '@/common/templates/drafts/DraftsScreen.vue'
import { fakeServer } from '@/core/http/fakeServer'
import { router } from '@/core/navigation/router'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { toArticle } from '@/handbook/article/articleRecord'
import ArticleDetailScreen from '@/handbook/detail/ArticleDetailScreen.vue'
import ArticleVersionsSheet from '@/handbook/versions/ArticleVersionsSheet.vue'
import { useClaim } from '@/housekeeping/list/useClaim'
import { wireWork } from '@/housekeeping/detail/testing'
import { toWorkGroup } from '@/housekeeping/works/workWire'
import PostDetailScreen from '@/posts/detail/PostDetailScreen.vue'
import MomentScreen from '@/posts/moments/feed/MomentScreen.vue'
import { afterPaint } from '@/lib/dom/afterPaint'
import { pageHeader } from '@/shell/header/pageHeader'
import TaskDetailScreen from '@/tasks/detail/TaskDetailScreen.vue'
import { toTask } from '@/tasks/item/toTask'
import RowActions from '@/tasks/list/row/RowActions.vue'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { secondTap } from '@/ui/gestures/secondTap'

interface Case {
  screen: Component
  props?: object
  address?: string
  route?: string
  /**
   * Keyed by path without its query. A path that is not listed is still answered, with success and
   * nothing else.
   */
  answers?: Record<string, object>
  /** The control, and what is chosen from its menu. */
  taps: [control: string, entry?: string]
  /** What each answer to the question sends. Every other one, and Back, has to send nothing. */
  sends: Record<string, object>
  /** Where the member is led once it is done, if they are still there. */
  leadsTo?: string
}

const pair = { taskID: 4, dayID: 9 }
const rightsToAll = { edit: 1, delete: 1 }
const repeat = { type: 'daily' }
/**
 * The mode is what separates the two deletions of a repeating item: onlyMe for Delete, future for
 * Delete all repeats. An item without repeats sends onlyMe too.
 */
const deleted = (path: string, editMode: string) => ({ path, body: { editOptions: { editMode, ...pair } } })

/**
 * What is passed in is spread last and so wins over the defaults: task({ repeat }) is the same
 * task with a repeat, which adds a second deleting answer to the question.
 */
const task = (event: object = {}) => ({
  screen: TaskDetailScreen,
  props: { type: 'TASK' },
  address: '/tasks/detail/4/9',
  route: '/tasks/detail/:taskID/:dayID',
  answers: {
    'tasks2/detail': {
      event: { ...pair, zubID: 5, type: 'TASK', title: 'Filter', rights: rightsToAll, ...event },
    },
  },
})
const appointment = (event: object = {}) => ({
  screen: EventDetailScreen,
  address: '/calendar/detail/4/9',
  route: '/calendar/detail/:taskID/:dayID',
  answers: {
    'calendar2/detail': {
      updateHistory: [],
      event: { ...pair, zubID: 5, type: 'EVENT', title: 'Talk', rights: rightsToAll, ...event },
    },
  },
})
/**
 * The parameters are separate because address, path and field do not always share a name.
 * post('idea', 'ideas', 'idea') answers ideas.json/40 with the post under idea, opens
 * /ideas/detail/40 and leads to /ideas; a handover needs listPath as well, because its screens are
 * under /handovers.
 */
const post = (kind: string, base: string, field = base, listPath = `/${base}`) => ({
  screen: PostDetailScreen,
  props: { kind },
  address: `${listPath}/detail/40`,
  route: `${listPath}/detail/:ID`,
  answers: {
    [`${base}.json/40`]: {
      [field]: { ID: 40, zubID: 5, title: 'Pool', createrID: 7 },
      currentUserRights: rightsToAll,
    },
  },
  leadsTo: listPath,
})
const current = { ID: 3, version: 2, title: 'Fire', text: '', createrID: 7 }
const article = (more: object = {}) => ({
  screen: ArticleDetailScreen,
  address: '/handbooks/detail/60',
  route: '/handbooks/detail/:id',
  answers: {
    'article.json/60': {
      article: { ID: 60, zubID: 5, categoryID: 8, curentVersion: current, ...more },
      currentUserRights: { ...rightsToAll, approve: 1 },
    },
  },
})
const schedule = { ID: 12, reportName: 'Repairs', reportType: 'repairTool', reportStatus: 'active' }
const report = (reportStatus = 'active') => ({
  screen: ReportDetailScreen,
  address: '/reports/detail/12',
  route: '/reports/detail/:ID',
  answers: { 'report/reportSchedulerDetail': { reportScheduler: { ...schedule, reportStatus } } },
})
const meter = { ID: 70, zubID: 5, counterType: 'energy', counterUnit: 'kWh' }
/**
 * The value is 0 from the start, so saving it untouched shows that 0 is sent as a reading and not
 * dropped as if it were empty.
 */
const measurement = {
  screen: EditMeasurementSheet,
  props: { asset: toAsset(meter), measurement: { ID: 71, value: 0, measurementTime: 1000 } },
}
/**
 * Name and text are the same, so the label a case taps is also the action it expects in the
 * request.
 */
const action = (name: string) => ({ action: name, text: name, additionalFields: [] })
/**
 * The taps are collected at the end: 'Change status' then 'discard' goes through a menu, while
 * 'do' alone names the control itself. User 7 has both actions under their ID. With createrID 8
 * the task is someone else's, and clMeta with 1 of 2 done leaves a checkpoint open.
 */
const row = (more: object, ...taps: [string, string?]) => ({
  screen: RowActions,
  props: {
    checksChecklist: true,
    item: toTask({
      ...pair,
      totalRecipients: 2,
      options: { finishType: 'one' },
      actions: { elements: { 7: [action('discard'), action('do')] } },
      ...more,
    }),
  },
  answers: { 'tasks2/doAction': { event: pair } },
  taps,
})
const statusChange = (name: string) => ({
  path: 'tasks2/doAction',
  body: { action: name, userID: 7, ...pair },
})

/** A control of its own for what no small component shows. */
const control = (label: string, setup: () => () => unknown) =>
  defineComponent(() => {
    // Runs once per component, inside Vue's setup, where a composable such as useClaim has to be
    // called. What it returns becomes the click handler.
    const onClick = setup()
    return () => h('button', { onClick }, label)
  })

/**
 * The keys of sends must equal the button texts exactly. A case that has a leadsTo, its own or one
 * spread in from post, also takes part in the second test.
 */
const cases = Object.entries<Case>({
  'a task': {
    ...task(),
    taps: ['Delete'],
    sends: { Delete: deleted('tasks2/delete', 'onlyMe') },
    leadsTo: '/tasks',
  },
  'a task that repeats': {
    ...task({ repeat }),
    taps: ['Delete'],
    sends: {
      Delete: deleted('tasks2/delete', 'onlyMe'),
      'Delete all repeats': deleted('tasks2/delete', 'future'),
    },
    leadsTo: '/tasks',
  },
  'a shared task that a recipient discards': {
    ...row({ createrID: 8 }, 'Change status', 'discard'),
    sends: { 'Discard for all': statusChange('discard') },
  },
  'a task with open checkpoints that is done': {
    ...row({ clMeta: { questCount: 2, done: 1 } }, 'do'),
    sends: { Continue: statusChange('do') },
  },
  'an appointment': {
    ...appointment(),
    taps: ['Delete'],
    sends: { Delete: deleted('calendar2/delete', 'onlyMe') },
    leadsTo: '/calendar',
  },
  'an appointment that repeats': {
    ...appointment({ repeat }),
    taps: ['Delete'],
    sends: {
      Delete: deleted('calendar2/delete', 'onlyMe'),
      'Delete all repeats': deleted('calendar2/delete', 'future'),
    },
    leadsTo: '/calendar',
  },
  'a news post': { ...post('news', 'news'), taps: ['Delete'], sends: { Delete: { path: 'news/delete/40' } } },
  'an idea': {
    ...post('idea', 'ideas', 'idea'),
    taps: ['Delete'],
    sends: { Delete: { path: 'ideas/delete/40' } },
  },
  'a handover': {
    ...post('handover', 'handover', 'handover', '/handovers'),
    taps: ['Delete'],
    sends: { Delete: { path: 'handover/delete/40' } },
  },
  'a moment': {
    screen: MomentScreen,
    address: '/moments/30',
    route: '/moments/:momentID',
    answers: { 'moments.json/30': { moment: { ID: 30, zubID: 5, currentUserRights: { delete: true } } } },
    taps: ['Change moment', 'Delete'],
    sends: { Delete: { path: 'moments/delete/30' } },
    leadsTo: '/moments',
  },
  'an article': {
    ...article(),
    taps: ['Delete'],
    sends: { Delete: { path: 'article/delete/60' } },
    leadsTo: '/handbooks',
  },
  'the changes that a member has proposed': {
    ...article({ pendingVersion: { ...current, ID: 4, version: 3, approval: 'pending' } }),
    taps: ['Discard changes'],
    sends: { Yes: { path: 'article/finallyDeclineArticle', body: { articleID: 60 } } },
  },
  'versions of an article': {
    screen: ArticleVersionsSheet,
    props: { article: toArticle({ ID: 60, curentVersion: current }), hasDeleteRights: true },
    answers: { 'article/getArticleVersions/60': { versions: [{ ...current, trashUserID: 7 }] } },
    taps: ['Cancel deletion'],
    sends: { 'Cancel deletion': { path: 'article.json/60/activateVersion', body: { versionID: 3 } } },
  },
  'an asset': {
    screen: AssetDetailScreen,
    address: '/assets/detail/70',
    route: '/assets/detail/:ID',
    answers: { 'assetManagement/detail': { assets: { ID: 70, zubID: 5 } } },
    taps: ['Delete asset'],
    sends: { Delete: { path: 'assetManagement/deleteAsset/70' } },
    leadsTo: '/assets',
  },
  'a smart tag': {
    screen: SmartTagsCard,
    props: { asset: toAsset(meter), mayEdit: true },
    answers: { 'mobileTags/listTagsByObject': { listTags: [{ ID: 75, code: 'a' }] } },
    taps: ['Delete smart tag'],
    sends: { Delete: { path: 'mobileTags/deleteTag/75' } },
  },
  'a reading': {
    ...measurement,
    taps: ['Delete'],
    sends: { Delete: { body: { measurementID: 71, action: 'delete' } } },
  },
  'a reading that is corrected to 0': {
    ...measurement,
    taps: ['Save'],
    sends: { Edit: { body: { measurementID: 71, action: 'edit', data: { value: 0 } } } },
  },
  'a scheduled report': {
    ...report(),
    taps: ['Delete'],
    sends: { Delete: { path: 'report/deleteReport/12' } },
    leadsTo: '/reports',
  },
  'a scheduled report in a list': {
    screen: ReportScheduling,
    props: { type: 'REPAIR' },
    answers: { 'report/reportSchedulerList': { reportSchedulerList: [schedule] } },
    taps: ['Delete: Repairs'],
    sends: { Delete: { path: 'report/deleteReport/12' } },
  },
  'a cluster': {
    screen: ClusterDialog,
    props: { cluster: { ID: 9, name: 'North', zubs: [], users: {}, groups: {} }, tools: [] },
    taps: ['Delete'],
    sends: { Delete: {} },
  },
  'a draft': {
    screen: DraftsScreen,
    answers: { 'templates/drafts.json': { drafts: [[{ ID: 20, itemType: 'TASK', itemID: 2, zubID: 5 }]] } },
    taps: ['Delete draft'],
    sends: { Delete: { path: 'templates/deleteDraft', body: { templateID: 20 } } },
  },
  'a room that a cleaner claims': {
    screen: control('Claim', () => {
      const claim = useClaim(() => Promise.resolve())
      return () => claim.run(toWorkGroup(wireWork()))
    }),
    taps: ['Claim'],
    sends: { Claim: { path: 'housekeeping/workGroups/1/accept' } },
  },
})

class NoObserver {
  observe = () => undefined
  disconnect = () => undefined
}

beforeEach(() => {
  vi.stubGlobal('IntersectionObserver', NoObserver)
  vi.stubGlobal('ResizeObserver', NoObserver)
  vi.spyOn(user, 'get').mockReturnValue({ ...user.get(), ID: 7 })
  vi.spyOn(user, 'isLoggedIn').mockReturnValue(true)
  vi.spyOn(rights, 'hasAccess').mockReturnValue(true)
  // Gives addresses that no other route matches a target, so that being led to /tasks, say, can be
  // checked by path.
  router.addRoute({ path: '/:any(.*)', component: {} })
})

/** Opens the screen and taps, until the question shows. */
async function ask({ screen, props, address = '/', route = '/', answers = {}, taps }: Case) {
  router.addRoute({ path: route, component: {} })
  // The address is settled before mounting, so the screen finds its parameters in the route from
  // the first render.
  await router.push(address)
  const held: Promise<unknown>[] = []
  const seen = fakeServer(async ({ path }) => {
    // Read anew at each request: held is empty while the screen loads, and a promise pushed later
    // holds back just the requests that follow.
    await Promise.all(held)
    return { success: true, ...answers[path.replace(/\?.*/, '')] }
  })
  const wrapper = mount(screen, { props, global: { plugins: [router] } })
  onTestFinished(() => wrapper.unmount())

  // The last answer may have moved the control.
  await vi.waitUntil(() => !secondTap.isKeptOut, { timeout: 3000 })
  const [control, entry] = taps
  // Compares whole labels, by text or aria-label, so 'Delete' does not pick up a button named
  // 'Delete draft'.
  const button = () =>
    wrapper.findAll('button').find((one) => [one.text(), one.attributes('aria-label')].includes(control))
  const row = () => (pageHeader.state.menu ?? []).find((one) => one && one.label === control)
  await vi.waitUntil(() => row() ?? button())
  // What is below the head of a screen reads its own a frame later.
  await afterPaint()
  // Paths requested up to the tap. Reading one of them again later is not counted as sent, so the
  // request of a new case needs a path that its screen has not used while opening.
  const known = new Set(seen.map(({ path }) => path))
  const chosen = row()
  if (chosen) void chosen.run()
  else void button()?.trigger('click')
  if (entry) {
    const { actions } = await topDialog<{ actions: MenuAction[] }>()
    dialogs.top?.close(actions.find(({ label }) => label === entry))
  }
  const { config } = await topDialog<{ config: { buttons: ConfirmButton[] } }>()
  return {
    buttons: config.buttons,
    held,
    /** What was sent since, apart from reading anew. */
    sent: () => seen.filter(({ path }) => !known.has(path)),
  }
}

const topDialog = <Props>() => vi.waitUntil(() => dialogs.top?.props as Props | undefined)

test.each(cases)('%s: only the answer that says so sends it', async (_, one) => {
  const left = new Set(Object.keys(one.sends))
  // Each answer in turn, and at last Back.
  for (let index = 0, count = 1; index <= count; index++) {
    // Each round opens the screen afresh, because an answer uses up the question. The count is
    // known only after the first: with three buttons, indexes 0 to 2 pick one each and index 3
    // finds none, which means Back.
    const { buttons, sent } = await ask(one)
    count = buttons.length
    const answer = buttons[index]
    const expected = answer && one.sends[answer.text]
    if (answer) dialogs.top?.close(answer)
    else dialogs.top?.leave('backPressed')
    left.delete(answer?.text ?? '')

    // The member moves on only after an answer that sends, and only where the case names a
    // destination. Otherwise the address has to be unchanged.
    const path = expected && one.leadsTo ? one.leadsTo : (one.address ?? '/')
    // An answer that should send is waited for. For the others there is nothing to wait for, so
    // the next line gives an unwanted request a turn of the event loop to show up.
    await vi.waitUntil(() => sent().length || !expected)
    await new Promise((resolve) => setTimeout(resolve))
    // Fields may be missing from the expectation, but the lists must be equally long, so a second
    // request fails too. The empty object of the cluster accepts any single request.
    expect(sent(), answer?.text ?? 'Back').toMatchObject(expected ? [expected] : [])
    expect(router.currentRoute.value.path).toBe(path)
    expect(dialogs.top).toBeUndefined()
  }
  // A key of sends that matches no button would otherwise go untested without notice.
  expect([...left], 'answers that were not offered').toEqual([])
})

test.each(cases.filter(([, { leadsTo }]) => leadsTo))(
  '%s: a late answer leaves the member where they have gone',
  async (_, one) => {
    const { buttons, held, sent } = await ask(one)
    const release: (() => void)[] = []
    // Pushed once the screen has loaded, so it is the answer to the deletion that hangs.
    held.push(new Promise<void>((resolve) => release.push(resolve)))
    dialogs.top?.close(buttons.find(({ text }) => text in one.sends))
    await vi.waitUntil(() => sent().length)
    await router.push('/tasks/create/5')
    release.forEach((answer) => answer())
    // Gives the code after the answer its turn; without this the check could pass before a
    // redirect had happened.
    await new Promise((resolve) => setTimeout(resolve))
    expect(router.currentRoute.value.path).toBe('/tasks/create/5')
  },
)
