import { whenSaved } from '@/shell/intents/whenSaved'

/** What follows for whoever has asked for an entry, once that is saved. */
export function startFollowing(): void {
  whenSaved.setSteps({
    link: async () => (await import('@/tasks/form/intents/honourIntent')).linkToOrigin,
    followUpOf: async () => (await import('@/common/uploads/followUp')).attachFollowUp,
    questAnswer: async () => (await import('@/tasks/checklist/answer/linkedEntries')).linkToAnswer,
    waitingAction: async () => (await import('@/tasks/result/waitingAction')).runWaitingAction,
  })
}
