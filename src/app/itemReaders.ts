/*
 * Fetches an item anew by the IDs it is given and hands out its attachments or the APIs of its
 * checklists. The keys name the kind of item or the checklist path, and each reader picks what it
 * needs from the parameters. The API modules are imported inside the readers, so loading this
 * module does not load them.
 */
import type { AttachmentReaders } from '@/common/uploads/followUp'
import { toNumber } from '@/lib/wire'
import type { ChecklistReaders } from '@/tasks/checklist/answer/linkedEntries'

export const attachmentReaders: AttachmentReaders = {
  async housekeeping({ ID = 0 }) {
    const { detailApi } = await import('@/housekeeping/detail/detailApi')
    return (await detailApi.details(ID)).work.attachements
  },
  async tasks({ taskID = 0, dayID = 0 }) {
    const { tasksApi } = await import('@/tasks/item/tasksApi')
    return (await tasksApi.detail({ taskID, dayID }, { background: true })).event.attachements
  },
}

export const checklistReaders: ChecklistReaders = {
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
    // Anything but 'ppm', a missing type included, counts as housekeeping.
    const type = basicSettingsType === 'ppm' ? 'ppm' : 'housekeeping'
    const { work } = await detailApi.details(toNumber(workGroupID), type)
    // One work can have several checklists, whereas the two readers above return exactly one.
    return workChecklistsOf(work).map(({ api }) => api)
  },
}
