/*
 * Lists the actions on an item that ask back before they send something, as data for the tests in
 * actions.test.ts. A case gives a screen with its answers, the taps that lead to the question, and
 * in sends the request for each answer that may send one. The keys of sends must equal the button
 * texts, as they are looked up by them, and the requests are compared in part, so an empty object
 * accepts whatever single request comes. With look a case is also run with a lost answer and with
 * a refusal, and with leadsTo also with a late one.
 */
import ClusterDialog from '@/analytics/clusters/ClusterDialog.vue'
import ReportScheduling from '@/analytics/reports/area/ReportScheduling.vue'
import AssetDetailScreen from '@/assets/detail/AssetDetailScreen.vue'
import EditMeasurementSheet from '@/assets/measurements/EditMeasurementSheet.vue'
import SmartTagsCard from '@/assets/tags/SmartTagsCard.vue'
import { toAsset } from '@/common/assets/assetRecord'
import DraftsScreen from '@/common/templates/drafts/DraftsScreen.vue'
import { toArticle } from '@/handbook/article/articleRecord'
import ArticleVersionsSheet from '@/handbook/versions/ArticleVersionsSheet.vue'
import { wireWork } from '@/housekeeping/detail/testing'
import { useClaim } from '@/housekeeping/list/useClaim'
import { toWorkGroup } from '@/housekeeping/works/workWire'
import MomentScreen from '@/posts/moments/feed/MomentScreen.vue'
import { onTap, type AskingCase } from './actionCase'
import {
  appointment,
  article,
  current,
  deleted,
  post,
  repeat,
  report,
  row,
  schedule,
  statusChange,
  task,
} from './itemScreens'

/**
 * An asset with a counter, in the form the server gives; toAsset turns it into what the components
 * take. It serves both the readings and the smart tag case, and its zubID 5 is that of the only
 * entry which the tests give the user.
 */
const meter = { ID: 70, zubID: 5, counterType: 'energy', counterUnit: 'kWh' }
/**
 * The value 0 is chosen on purpose for the case that saves it: 0 is falsy, so code that tests the
 * value for truth would take it as missing, while the expected request has to carry data with
 * value 0. The same reading is also the server's answer there, so that its ID 71 is found among
 * the measurements.
 */
const reading = { ID: 71, value: 0, measurementTime: 1000 }
/**
 * Shared by the two cases about a reading, which spread it and add their own taps. It has no
 * address, so they run at '/' and have to end there. Both expect only a body and leave the path
 * open: measurementID 71 says which reading is meant, and the action, delete or edit, tells the
 * two requests apart. Neither has a look, so they are not run with a lost answer.
 */
const measurement = {
  screen: EditMeasurementSheet,
  props: { asset: toAsset(meter), measurement: reading },
}

/** What cannot be taken back once it is done with an item. */
export const itemQuestions: Record<string, AskingCase> = {
  'a task': {
    ...task(),
    taps: ['Delete'],
    look: { path: 'tasks2/detail' },
    sends: { Delete: deleted('tasks2/delete', 'onlyMe') },
    leadsTo: '/tasks',
  },
  'a task that repeats': {
    ...task({ repeat }),
    taps: ['Delete'],
    look: { path: 'tasks2/detail' },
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
    look: { path: 'calendar2/detail' },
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
  'a news post': {
    ...post('news', 'news'),
    taps: ['Delete'],
    look: { path: 'news.json/40' },
    sends: { Delete: { path: 'news/delete/40' } },
  },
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
    look: { path: 'moments.json/30' },
    sends: { Delete: { path: 'moments/delete/30' } },
    leadsTo: '/moments',
  },
  'an article': {
    ...article(),
    taps: ['Delete'],
    look: { path: 'article.json/60' },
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
    look: { path: 'article/getArticleVersions/60', ifDone: { versions: [current] } },
    sends: { 'Cancel deletion': { path: 'article.json/60/activateVersion', body: { versionID: 3 } } },
  },
  'an asset': {
    screen: AssetDetailScreen,
    address: '/assets/detail/70',
    route: '/assets/detail/:ID',
    answers: { 'assetManagement/detail': { assets: { ID: 70, zubID: 5 } } },
    taps: ['Delete asset'],
    look: { path: 'assetManagement/detail' },
    sends: { Delete: { path: 'assetManagement/deleteAsset/70' } },
    leadsTo: '/assets',
  },
  'a smart tag': {
    screen: SmartTagsCard,
    props: { asset: toAsset(meter), mayEdit: true },
    answers: { 'mobileTags/listTagsByObject': { listTags: [{ ID: 75, code: 'a' }] } },
    taps: ['Delete smart tag'],
    look: { path: 'mobileTags/listTagsByObject', ifDone: { listTags: [] } },
    sends: { Delete: { path: 'mobileTags/deleteTag/75' } },
  },
  'a reading': {
    ...measurement,
    taps: ['Delete'],
    sends: { Delete: { body: { measurementID: 71, action: 'delete' } } },
  },
  'a reading that is corrected to 0': {
    ...measurement,
    answers: { 'assetManagement/measurements.json': { measurements: [reading] } },
    taps: ['Save'],
    sends: { Edit: { body: { measurementID: 71, action: 'edit', data: { value: 0 } } } },
  },
  'a scheduled report': {
    ...report(),
    taps: ['Delete'],
    look: { path: 'report/reportSchedulerDetail' },
    sends: { Delete: { path: 'report/deleteReport/12' } },
    leadsTo: '/reports',
  },
  'a scheduled report in a list': {
    screen: ReportScheduling,
    props: { type: 'REPAIR' },
    answers: { 'report/reportSchedulerList': { reportSchedulerList: [schedule] } },
    taps: ['Options: Repairs', 'Delete'],
    look: { path: 'report/reportSchedulerDetail' },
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
    look: { path: 'templates/drafts.json', ifDone: { drafts: [] } },
    sends: { Delete: { path: 'templates/deleteDraft', body: { templateID: 20 } } },
  },
  'a room that a cleaner claims': {
    ...onTap(() => {
      // Claiming is tested without the list around it: onTap makes a screen with one button, Go,
      // and calls this function in its setup, where a composable belongs. The function returned
      // below runs at the tap, so the work is built anew for each one. The callback given to
      // useClaim resolves at once and does nothing else. The 1 in the expected path is the ID of
      // the group built from wireWork(), so the two have to change together.
      const claim = useClaim(() => Promise.resolve())
      return () => claim.run(toWorkGroup(wireWork()))
    }),
    sends: { Claim: { path: 'housekeeping/workGroups/1/accept' } },
  },
}
