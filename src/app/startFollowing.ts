import { followingSteps, type FollowingSteps } from '@/common/unsent/followingSteps'
import type { AttachmentReaders } from '@/common/uploads/followUp'
import { toNumber } from '@/lib/wire'
import type { ChecklistReaders } from '@/tasks/checklist/answer/linkedEntries'

const attachmentReaders: AttachmentReaders = {
  async housekeeping({ ID = 0 }) {
    const { detailApi } = await import('@/housekeeping/detail/detailApi')
    return (await detailApi.details(ID)).work.attachements
  },
  async tasks({ taskID = 0, dayID = 0 }) {
    const { tasksApi } = await import('@/tasks/item/tasksApi')
    return (await tasksApi.detail({ taskID, dayID }, { background: true })).event.attachements
  },
}

const checklistReaders: ChecklistReaders = {
  async 'tm2/checklists'({ taskID = 0, dayID = 0 }) {
    const { tasksApi } = await import('@/tasks/item/tasksApi')
    const { getChecklistApi } = await import('@/tasks/item/itemChecklist')
    return [getChecklistApi({ item: (await tasksApi.detail({ taskID, dayID }, { background: true })).event })]
  },
  async 'handover/checklists'({ handoverID }) {
    const { postsApi } = await import('@/posts/post/postsApi')
    const { getChecklistApi } = await import('@/posts/handover/useHandoverChecklist')
    const { post } = await postsApi('handover').detail(toNumber(handoverID), { background: true })
    return [getChecklistApi(post)]
  },
  async 'housekeeping/checklists'({ workGroupID, basicSettingsType }) {
    const { detailApi } = await import('@/housekeeping/detail/detailApi')
    const { workChecklistsOf } = await import('@/housekeeping/detail/checklists/workChecklists')
    const type = basicSettingsType === 'ppm' ? 'ppm' : 'housekeeping'
    const { work } = await detailApi.details(toNumber(workGroupID), type)
    return workChecklistsOf(work).map(({ api }) => api)
  },
}

/** What follows for whoever has asked for an entry, once that is saved. */
export function startFollowing(): void {
  Object.assign(followingSteps, {
    link: async () => (await import('@/tasks/form/intents/honourIntent')).linkToOrigin,
    followUpOf: async () => (await import('@/common/uploads/followUp')).followUpStep(attachmentReaders),
    questAnswer: async () =>
      (await import('@/tasks/checklist/answer/linkedEntries')).answerStep(checklistReaders),
    waitingAction: async () => (await import('@/tasks/result/waitingAction')).runWaitingAction,
    createdFor: async () => (await import('@/tasks/fields/createPost')).noteCreatedItem,
  } satisfies FollowingSteps)
}
