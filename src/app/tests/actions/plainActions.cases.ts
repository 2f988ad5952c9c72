/*
 * Lists actions that are expected to send their request without a question, together with two
 * dialogs that are cancelled and send nothing. Each case spreads an opened screen, or a controller
 * set up through `onTap`, and adds the taps and the expected request. Opposites such as pausing
 * and resuming stand side by side, because they often differ in one value alone. The last cases
 * are generated from `muted`: its entry `task` becomes 'task: no more notifications' and expects
 * `tasks2/ignore`.
 */
import { vi } from 'vitest'
import { ajax } from '@/core/http/ajax'
import { toArticle } from '@/handbook/article/articleRecord'
import DeclineSheet from '@/handbook/detail/DeclineSheet.vue'
import { useWorkChanges } from '@/housekeeping/detail/changes/useWorkChanges'
import { workMenu } from '@/housekeeping/detail/changes/workMenu'
import ResultSheet from '@/housekeeping/detail/status/ResultSheet.vue'
import { wireWork } from '@/housekeeping/detail/testing'
import { toWorkGroup } from '@/housekeeping/works/workWire'
import { useBulkActions } from '@/posts/list/useBulkActions'
import { useSelection } from '@/shell/list/selection/useSelection'
import AnalyticsDialog from '@/tasks/detail/dialogs/AnalyticsDialog.vue'
import ParkSheet from '@/tasks/detail/dialogs/ParkSheet.vue'
import { toTask } from '@/tasks/item/toTask'
import { onTap, type ActionCase } from './actionCase'
import { appointment, article, current, openWork, post, report, task } from './itemScreens'

/**
 * The two fields are independent. Sheets that save have both, with 'close', while the cancelled
 * ones have 'dismiss' and no `sends`.
 */
interface PlainCase extends ActionCase {
  /** Nothing where the member has changed their mind. */
  sends?: object
  /** How a dialog ends. */
  ends?: 'close' | 'dismiss'
}

/**
 * Each repair case adds the very state that its tap undoes: a `secondaryState` for unparking,
 * `includeInAnalytics: 1` for no longer counting it.
 */
const repair = { taskID: 4, dayID: 9, zubID: 5, type: 'REPAIR' }
/**
 * Takes title and text from the current version, but is one version later and by member 8. The
 * acting member 7 thus decides on someone else's proposal.
 */
const proposed = { ...current, ID: 4, version: 3, createrID: 8, approval: 'pending' }
/**
 * Member 7 has to appear twice: as a participant whose state is pending, and as the key under
 * which the two actions are offered.
 */
const invitation = appointment({
  participants: [{ userID: 7, state: 'pending' }],
  actions: { elements: { 7: [{ action: 'accept' }, { action: 'deny' }] } },
})
/**
 * Here the article's ID travels in the body, whereas `vote` has it in the path.
 */
const verdict = (approval: boolean) => ({
  path: 'article/approveArticle',
  body: { articleID: 60, approval },
})
/**
 * Agreeing and declining share this path, so `approval` alone tells them apart.
 */
const vote = (approval: boolean) => ({ path: 'article.json/60/deletionApproval', body: { approval } })

/** By the type of item: how its screen opens for a member who hears of it, and where muting it is sent. */
const muted = {
  task: [task({ createrID: 7, rights: { ignore: 1 } }), 'tasks2'],
  appointment: [appointment({ createrID: 7 }), 'calendar2'],
  'news post': [post('news', 'news'), 'news'],
  article: [article({ roles: { 7: { userID: 7, roles: 'reader' } } }), 'article'],
} as const

/** What is sent at once, and would be hard to notice if it did the opposite. */
export const plainActions: Record<string, PlainCase> = {
  'a report that runs is paused': {
    ...report(),
    taps: ['Pause'],
    sends: { path: 'report/changeStatus', body: { reportSchedulerID: 12, status: 'paused' } },
  },
  'a paused report runs again': {
    ...report('paused'),
    taps: ['Resume'],
    sends: { body: { status: 'active' } },
  },
  'news is archived': { ...post('news', 'news'), taps: ['Archive'], sends: { path: 'news/archive/40' } },
  'archived news comes back': {
    ...post('news', 'news', 'news', '/news', { hasArchived: 1 }),
    taps: ['Unarchive'],
    sends: { path: 'news/unarchive/40' },
  },
  'a proposed version is approved': {
    ...article({ pendingVersion: proposed }),
    taps: ['Approve'],
    sends: verdict(true),
  },
  'a deletion is agreed to': {
    ...article({ trashUserID: 8 }),
    taps: ['Approve deletion'],
    sends: vote(true),
  },
  'a deletion is voted down': {
    ...article({ trashUserID: 8 }),
    taps: ['Decline deletion'],
    sends: vote(false),
  },
  'an invitation is accepted': {
    ...invitation,
    taps: ['acceptCalendarAction'],
    sends: { path: 'calendar2/doAction', body: { action: 'accept', userID: 7 } },
  },
  'an invitation is turned down': {
    ...invitation,
    taps: ['denyCalendarAction'],
    sends: { body: { action: 'deny', userID: 7 } },
  },
  'selected news is archived': {
    ...onTap(() => {
      // The list holds just 40, so selecting all selects that one item. Its ID is expected both in
      // the path and in `newsList`.
      const selection = useSelection<number>(() => [40])
      selection.selectAll()
      // `isArchive` says no, as the action looked for is 'Archive', not its counterpart for
      // archived news.
      const ctrl = useBulkActions('news', selection, { isArchive: () => false, reload: vi.fn() })
      // Looked up by its label. If no action has it, nothing runs and the expected request stays
      // out.
      return () => ctrl.actions.find(({ label }) => label === 'Archive')?.run()
    }),
    sends: { path: 'news/archive/40', body: { newsList: [40] } },
  },
  'a parked repair is taken up again': {
    screen: ParkSheet,
    props: {
      repair: toTask({ ...repair, secondaryState: 'part', detailMeta: { parkingReason: 'Ordered' } }),
    },
    taps: ['Unpark'],
    sends: { path: 'tasks2/setSecondaryState', body: { state: '', reason: '' } },
    ends: 'close',
  },
  'a repair is no longer counted': {
    screen: AnalyticsDialog,
    props: { item: toTask({ ...repair, includeInAnalytics: 1 }) },
    taps: ['Do not include'],
    sends: { path: 'tasks2/includeInAnalytics', body: { includeInAnalytics: false } },
    ends: 'close',
  },
  'a work is no longer observed': {
    ...onTap(() => {
      // The role of observer is what gives this member something to stop.
      const context = openWork({ ownRole: ['observer'] })
      const changes = useWorkChanges(context)
      // The menu is built at the tap, from the context as it is by then.
      return () =>
        workMenu(context, changes, false)
          .find(({ label }) => label === 'Stop observing')
          ?.run()
    }),
    sends: { path: 'housekeeping/work/observe', body: { workID: 1, observe: false } },
  },
  'a version is not declined after all': {
    screen: DeclineSheet,
    props: { article: toArticle({ ID: 60, curentVersion: current }), catchUp: vi.fn(), proposal: vi.fn() },
    taps: ['Cancel'],
    ends: 'dismiss',
  },
  'a cleaning is not sent back after all': {
    screen: ResultSheet,
    props: {
      work: toWorkGroup(wireWork()),
      workID: 1,
      // Would post a request if it were called, so a 'Cancel' that sends after all becomes
      // visible.
      send: () => ajax('housekeeping/allocatedWork/status').post(),
      after: vi.fn(),
      readFiles: vi.fn(),
    },
    taps: ['Cancel'],
    ends: 'dismiss',
  },
  ...Object.fromEntries(
    Object.entries(muted).map(([name, [opening, base]]) => [
      `${name}: no more notifications`,
      { ...opening, taps: ['Turn off notifications'], sends: { path: `${base}/ignore` } } satisfies PlainCase,
    ]),
  ),
}
