/*
 * Prepares the opening state of action cases: a component with its props, the address and route it
 * opens under, and answers keyed by request path. The case tables spread such an object and add
 * their own taps and expected requests. Overrides are spread last into the answered record, so a
 * case names just the fields it is about. The identifiers in address, answer and expected body
 * have to agree. `openWork` differs: it stubs one state and hands back a work context without a
 * screen.
 */
import { vi } from 'vitest'
import { ref } from 'vue'
import ReportDetailScreen from '@/analytics/reports/detail/ReportDetailScreen.vue'
import EventDetailScreen from '@/calendar/detail/EventDetailScreen.vue'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import ArticleDetailScreen from '@/handbook/detail/ArticleDetailScreen.vue'
import { toWorkDetails } from '@/housekeeping/detail/detailApi'
import { wireWork } from '@/housekeeping/detail/testing'
import { DETAIL_VARIANTS } from '@/housekeeping/detail/variants'
import { createWorkContext } from '@/housekeeping/detail/workContext'
import PostDetailScreen from '@/posts/detail/PostDetailScreen.vue'
import TaskDetailScreen from '@/tasks/detail/TaskDetailScreen.vue'
import { toTask } from '@/tasks/item/toTask'
import RowActions from '@/tasks/list/row/RowActions.vue'

// The screens on which a member acts, each with an item of member 7 in zub 5.

const pair = { taskID: 4, dayID: 9 }
/**
 * An override is spread shallowly, so `task({ rights: { ignore: 1 } })` replaces this object as a
 * whole and leaves neither edit nor delete. For posts and articles the rights stand beside the
 * record, out of reach of `more`.
 */
const rightsToAll = { edit: 1, delete: 1 }
export const repeat = { type: 'daily' }
export const deleted = (path: string, editMode: string) => ({
  path,
  body: { editOptions: { editMode, ...pair } },
})

export const task = (event: object = {}) => ({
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
export const appointment = (event: object = {}) => ({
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
 * `post('news', 'news')` opens `/news/detail/40`, answers `news.json/40` with the record under
 * `news`, and leads to `/news`. `field` and `listPath` are separate because the key in the answer
 * or the list's path can differ from `base`.
 */
export const post = (kind: string, base: string, field = base, listPath = `/${base}`, more: object = {}) => ({
  screen: PostDetailScreen,
  props: { kind },
  address: `${listPath}/detail/40`,
  route: `${listPath}/detail/:ID`,
  answers: {
    [`${base}.json/40`]: {
      [field]: { ID: 40, zubID: 5, title: 'Pool', createrID: 7, ...more },
      currentUserRights: rightsToAll,
    },
  },
  leadsTo: listPath,
})
export const current = { ID: 3, version: 2, title: 'Fire', text: '', createrID: 7 }
export const article = (more: object = {}) => ({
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
export const schedule = { ID: 12, reportName: 'Repairs', reportType: 'repairTool', reportStatus: 'active' }
export const report = (reportStatus = 'active') => ({
  screen: ReportDetailScreen,
  address: '/reports/detail/12',
  route: '/reports/detail/:ID',
  answers: { 'report/reportSchedulerDetail': { reportScheduler: { ...schedule, reportStatus } } },
})
const action = (name: string) => ({ action: name, text: name, additionalFields: [] })
/**
 * `more` comes last, so it can also replace the two actions offered to member 7.
 */
export const row = (more: object, ...taps: [string, string?]) => ({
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
export const statusChange = (name: string) => ({
  path: 'tasks2/doAction',
  body: { action: name, userID: 7, ...pair },
})

/** An open cleaning, as its detail hands it on. Its zub's set-up is not looked at here. */
export function openWork(answer: { ownRole?: string[] } = {}) {
  vi.spyOn(qvFinishSetup, 'stateOf').mockReturnValue(undefined)
  // `answer` lands beside `work`, not inside it: `ownRole` belongs to the answer as a whole.
  const details = ref(toWorkDetails({ success: true, work: wireWork(), ...answer }))
  // Resolves without reading anything, so a reload leaves `details` as they are.
  const reload = () => Promise.resolve()
  return createWorkContext({ details, variant: DETAIL_VARIANTS.housekeeping, reload })
}
