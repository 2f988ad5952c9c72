/*
 * Fills the shared followingSteps with loaders, one per kind of follow-up. The module behind a
 * step is imported only when its loader is called, so registering them at the start costs little.
 */
import { followingSteps, type FollowingSteps } from '@/common/unsent/followingSteps'

/**
 * Shared by the two steps that must read an item first.
 */
const readers = () => import('./itemReaders')

/** What follows for whoever has asked for an entry, once that is saved. */
export function startFollowing(): void {
  Object.assign(followingSteps, {
    link: async () => (await import('@/tasks/form/intents/honourIntent')).linkToOrigin,
    followUpOf: async () =>
      (await import('@/common/uploads/followUp')).followUpStep((await readers()).attachmentReaders),
    questAnswer: async () =>
      (await import('@/tasks/checklist/answer/linkedEntries')).answerStep((await readers()).checklistReaders),
    waitingAction: async () => (await import('@/tasks/result/waitingAction')).runWaitingAction,
    createdFor: async () => (await import('@/tasks/fields/createPost')).noteCreatedItem,
  } satisfies FollowingSteps)
}
