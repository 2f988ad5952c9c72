/*
 * Lists actions that put a question first, each with the request expected for each answer. The
 * keys of `sends` are the labels of those answers, so deleting a type alone and deleting it with
 * its subtypes are two entries of one case. Where no finished screen is used, `onTap` takes a
 * set-up function that creates the controller and returns what the tap is to run. Readings the
 * controller depends on come from `answers` or from stubs set in that same function.
 */
import { vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { useBoard } from '@/analytics/dashboard/board/useBoard'
import { useAssetTypeCtrl } from '@/assets/types/useAssetTypeCtrl'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { generateChatObject } from '@/chat/core/chatRecord'
import { useChatMembership } from '@/chat/settings/useChatMembership'
import { blockedUsersModal } from '@/common/moderation/moderationModals'
import { toPoll } from '@/common/polls/pollRecord'
import PollView from '@/common/polls/PollView.vue'
import { ajax } from '@/core/http/ajax'
import ManageFiltersSheet from '@/shell/list/filters/ManageFiltersSheet.vue'
import { userSettings } from '@/core/settings/userSettings'
import { userService } from '@/core/members/userService'
import { useCategoriesCtrl } from '@/handbook/categories/useCategoriesCtrl'
import { useMobileTagsCtrl } from '@/home/smartTags/useMobileTagsCtrl'
import { useNfcStart } from '@/housekeeping/detail/status/useNfcStart'
import { useStatusChanges } from '@/housekeeping/detail/status/useStatusChanges'
import { useLabelDeactivation, useLabelDeletion } from '@/housekeeping/labels/labelChanges'
import { useMinibarCtrl } from '@/housekeeping/minibar/useMinibarCtrl'
import { settingGroups } from '@/housekeeping/resources/settingGroups'
import { useWorkTime } from '@/housekeeping/workTime/useWorkTime'
import { createReachQuestion } from '@/posts/form/confirmRecipients'
import { newPostForm } from '@/posts/form/model/postForm'
import { userCount } from '@/shell/recipients/userCount'
import { zubs } from '@/core/zubs/zubs'
import { useManageDataTypesCtrl } from '@/tasks/fields/dataTypes/manager/useManageDataTypesCtrl'
import { repairEditor } from '@/tasks/types/editorKinds'
import { useTypesCtrl } from '@/tasks/types/editor/useTypesCtrl'
import { onTap, type AskingCase } from './actionCase'
import { openWork } from './itemScreens'

/**
 * Keyed by zub 5. `l` and `r` enclose whatever lies below a node: Water spans 2 to 5 and so holds
 * Taps with 3 to 4, while All spans 1 to 6. Keep the bounds in step with `children` when adding a
 * node. The cases pick node 2 because it has both a parent and a child.
 */
const tree = {
  5: {
    ID: 1,
    name: 'All',
    level: 1,
    l: 1,
    r: 6,
    children: [
      {
        ID: 2,
        name: 'Water',
        level: 2,
        l: 2,
        r: 5,
        children: [{ ID: 3, name: 'Taps', level: 3, l: 3, r: 4 }],
      },
    ],
  },
}
/** The labels' change has them read again in several places, which is not what is looked at here. */
function onLabelTap(useChange: typeof useLabelDeletion) {
  return onTap(() => {
    vi.spyOn(qvFinishSetup, 'renew').mockReturnValue()
    // Fails on purpose, so no setting groups have to be made up. The label cases still expect
    // their request to go out.
    vi.spyOn(settingGroups, 'getForZub').mockRejectedValue(new Error('Not here'))
    // The zub in the expected deletion comes from here, the label's ID 6 from the argument of
    // `run`.
    const change = useChange({ zubID: 5, basicSettingsType: 'housekeeping' }, vi.fn())
    return () => change.run({ ID: 6, name: 'Cot' })
  })
}

/**
 * Both chat cases wrap this one object in a ref. A ref does not copy, so a field written through
 * it in one case would be seen in the other.
 */
const chat = generateChatObject({ ID: 90 })
/**
 * Its ID 8 ends the path when the stock is reset, but is sent as `minibarID` when no consumption
 * is confirmed.
 */
const minibar = { ID: 8, minibarTypeID: 3, articles: [] }

/** What cannot be taken back once it is done with settings, resources and members. */
const party = toPoll({ ID: 50, title: 'Party', createrID: 7, createTime: 1000, answers: [] })

/**
 * A request is described by as much as the case is about: some entries leave out the path, others
 * the body or the method. A change of wording on a button has to be followed in the keys of
 * `sends`.
 */
export const otherQuestions: Record<string, AskingCase> = {
  'a saved filter': {
    screen: defineComponent(() => {
      // Asked for but not waited for, so the sheet can be drawn before the settings arrive.
      // 'Remove Mine' can be tapped only once filter 15 has come with the answer.
      void userSettings.refresh()
      return () => h(ManageFiltersSheet, { module: 'repairs' })
    }),
    answers: {
      'user/getUserSettings': { settings: { repairs: [{ ID: 15, module: 'repairs', title: 'Mine' }] } },
    },
    taps: ['Remove Mine'],
    sends: { Delete: { path: 'user/deleteUserSettings', body: { settingID: 15 } } },
  },
  'a poll': {
    screen: PollView,
    props: {
      poll: party,
      stored: party,
      controllerBase: 'news/poll',
      subjectId: 40,
      subjectZubId: 5,
      readPoll: vi.fn(),
      mayEdit: true,
    },
    taps: ['Options', 'Delete this poll'],
    sends: { Delete: { path: 'news/poll/delete', body: { pollID: 50 } } },
  },
  'a type of repair with others below it': {
    ...onTap(() => {
      const ctrl = useTypesCtrl(repairEditor())
      // Selects Water, which has Taps below it. Without a child the choice between `recursive`
      // false and true would have no point.
      ctrl.selectedID = 2
      return ctrl.deleteTypes
    }),
    answers: { 'repairTypes/get': { types: tree } },
    sends: {
      Delete: { path: 'repairTypes/deleteType', body: { typeID: 2, recursive: false } },
      'Also delete subtypes': { path: 'repairTypes/deleteType', body: { typeID: 2, recursive: true } },
    },
  },
  'a type of asset with others below it': {
    ...onTap(() => {
      const ctrl = useAssetTypeCtrl()
      ctrl.selectedID = 2
      // `selected` is read at the tap and not during set-up, since the types arrive with an
      // answer. Until there is a selected type, the tap does nothing.
      return () => ctrl.selected && ctrl.remove(ctrl.selected)
    }),
    answers: { 'assetManagement/getTypes': { assetTypes: tree } },
    sends: {
      Delete: { path: 'assetManagement/deleteType', body: { assetTypeID: 2, recursive: false } },
      'Also delete sub asset types': { body: { assetTypeID: 2, recursive: true } },
    },
  },
  'a category of the handbook': {
    ...onTap(() => useCategoriesCtrl(2).remove),
    answers: { 'handbook/categories': { categories: tree } },
    sends: { Delete: { path: 'handbook/deleteCategory', body: { categoryID: 2 } } },
  },
  'a data type': {
    ...onTap(() => {
      const ctrl = useManageDataTypesCtrl('asset')
      // The ID goes into the path, `deleteDataType/3`, so this case expects no body.
      return () => ctrl.deleteDataType({ ID: 3, name: 'Lift', zubID: 5, customFields: [] })
    }),
    sends: { Delete: { path: 'assetManagement/deleteDataType/3' } },
  },
  'a label': {
    ...onLabelTap(useLabelDeletion),
    look: { path: 'housekeeping/labels.json', ifDone: { labels: [] } },
    sends: { Delete: { path: 'housekeeping/labels/delete', body: { ID: 6, zubID: 5 } } },
  },
  'a label that is taken out of use': {
    ...onLabelTap(useLabelDeactivation),
    sends: { Deactivate: { body: { ID: 6, status: 'deactivated' } } },
  },
  'a cleaning that ends with open checkpoints': {
    ...onTap(() => {
      const context = openWork()
      // Stands in for the checklists of the work. `isComplete` says no, which gives the reason to
      // ask; no upload is pending and the answers are sent at once, so nothing else holds up the
      // status.
      const checklists = {
        isComplete: () => false,
        getUnfinishedUpload: () => undefined,
        sendAnswers: () => Promise.resolve(),
      }
      const ctrl = useStatusChanges(context, useNfcStart(context, vi.fn()), checklists)
      // The expected `workID` 1 is that of the work in the context, while 'done' is handed through
      // as the status.
      return () => ctrl.markStatus('done')
    }),
    sends: { Continue: { path: 'housekeeping/allocatedWork/status', body: { workID: 1, status: 'done' } } },
  },
  'a smart tag with all that it leads to': {
    ...onTap(() => useMobileTagsCtrl(true).resetTag),
    answers: { 'mobileTags/get': { ID: 9, code: 'a', currentUserRights: {} } },
    sends: { Delete: { path: 'mobileTags/resetTag', body: { tagID: 9 } } },
  },
  'the stock of a minibar': {
    ...onTap(() => {
      const ctrl = useMinibarCtrl({ unitID: 30, date: '05.03.2024', zubID: 5 })
      return () => ctrl.resetMinibar(minibar)
    }),
    sends: { Reset: { path: 'minibar/resetMinibarStock/8' } },
  },
  'a minibar from which nothing was taken': {
    ...onTap(() => {
      const ctrl = useMinibarCtrl({ unitID: 30, date: '05.03.2024', zubID: 5 })
      // The body is put together from two sides: `unitID` 30 from the controller's options and
      // `minibarID` 8 from the minibar passed here.
      return () => ctrl.confirmConsumption('noConsumption', minibar)
    }),
    sends: { Continue: { path: 'minibar/debitMinibarStock', body: { unitID: 30, minibarID: 8 } } },
  },
  'the end of a shift': {
    ...onTap(() => {
      const ctrl = useWorkTime(ref({ activateShiftOption: true }), () => Promise.resolve())
      // One name stands for two values in the request: 'endWork' is expected as type 'work' with
      // state 'end'.
      return () => ctrl.press('endWork')
    }),
    sends: { 'End work': { path: 'workTime/workTimeSet', body: { type: 'work', state: 'end' } } },
    look: { path: 'workTime/workTime.json', ifDone: { result: [] } },
  },
  'a dashboard with all that was changed on it': {
    ...onTap(() => useBoard('mobileAppBoard').restoreDefault),
    sends: { 'Reset my dashboard': { path: 'dashboard/setupDefaultDashboard' } },
  },
  'a chat': {
    ...onTap(() => {
      const membership = useChatMembership(ref(chat), vi.fn())
      // Removing deletes `/chat/90` itself, whereas leaving deletes `/chat/90/leave`. Both end at
      // the list of chats, so the path is what tells the two cases apart.
      return () => membership.remove()
    }),
    look: { path: 'v2/chat/90' },
    sends: { 'Delete chat': { method: 'DELETE', path: '/chat/90' } },
    leadsTo: '/chat',
  },
  'a group that a member leaves': {
    ...onTap(() => {
      const membership = useChatMembership(ref(chat), vi.fn())
      // Here the chat still exists afterwards. That is why `ifDone` answers with a chat whose
      // participant has the status 'left'.
      return () => membership.leave()
    }),
    answers: { 'v2/chat/90': { chat: { ID: 90 } } },
    look: {
      path: 'v2/chat/90',
      ifDone: { chat: { ID: 90, currentParticipant: { participantStatus: 'left' } } },
    },
    sends: { 'Leave chat': { method: 'DELETE', path: '/chat/90/leave' } },
    leadsTo: '/chat',
  },
  'a handover to a large part of the zub': {
    ...onTap(() => {
      const handoverSettings = { allowRecipientMessage: 1, recipientpercentageforwarning: 10 }
      const zub = { ID: 5, name: 'Seeblick', products: [], users: {}, groups: {}, handoverSettings }
      // The stubs are set before the form for zub 5 and its question are created, so neither can
      // meet the real zubs.
      vi.spyOn(zubs, 'get').mockReturnValue({ 5: zub })
      // The zub has 100 members and the stub below gives 50 recipients. That is 50 percent, well
      // over the 10 set in `handoverSettings`, so the question comes up. Fewer than 10 recipients
      // would not serve this case.
      vi.spyOn(zubs, 'getUserCount').mockReturnValue(100)
      vi.spyOn(userCount, 'getUserCount').mockReturnValue(50)
      const mayGoOn = createReachQuestion(newPostForm(5))
      // The request is posted here and only if the question resolves to something truthy. 'Send
      // anyway' is therefore proven by the request going out.
      return async () => (await mayGoOn()) && ajax('handover/create').post()
    }),
    sends: { 'Send anyway': { path: 'handover/create' } },
  },
  'a member who is blocked': {
    ...onTap(() => {
      // The name comes from the stub, so the case needs no answer for reading member 8.
      vi.spyOn(userService, 'getUserName').mockResolvedValue('Bea')
      return () => blockedUsersModal.blockUser(8)
    }),
    sends: { 'Block user': { path: '/moderation/block', body: { userID: 8 } } },
  },
}
