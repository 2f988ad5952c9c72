import { followingSteps, type FollowingSteps } from '@/common/unsent/followingSteps'
import type { AttachmentReaders } from '@/common/uploads/followUp'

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

/** What follows for whoever has asked for an entry, once that is saved. */
export function startFollowing(): void {
  Object.assign(followingSteps, {
    link: async () => (await import('@/tasks/form/intents/honourIntent')).linkToOrigin,
    followUpOf: async () => (await import('@/common/uploads/followUp')).followUpStep(attachmentReaders),
    questAnswer: async () => (await import('@/tasks/checklist/answer/linkedEntries')).linkToAnswer,
    waitingAction: async () => (await import('@/tasks/result/waitingAction')).runWaitingAction,
    createdFor: async () => (await import('@/tasks/fields/createPost')).noteCreatedItem,
  } satisfies FollowingSteps)
}
