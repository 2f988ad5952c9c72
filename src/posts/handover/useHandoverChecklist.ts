import { shallowRef, watch } from 'vue'
import { user } from '@/core/session/user'
import { toList } from '@/lib/wire'
import { whenItemGoes } from '@/shell/detail/whenItemGoes'
import { useAnswerGuard } from '@/tasks/checklist/answer/useAnswerGuard'
import { checklists } from '@/tasks/checklist/checklists'
import type { ChecklistApi } from '@/tasks/checklist/engine/ChecklistApi'
import type { ChecklistRecipients, ChecklistRole } from '@/tasks/checklist/records'
import type { PostRecord } from '../post/postRecord'

/** Who may answer, and in which role. The member who looks at it is always among them, if only to read. */
export function checklistRecipientsOf({ roles }: Pick<PostRecord, 'roles'>): ChecklistRecipients {
  const recipients: ChecklistRecipients = { [user.get().ID]: { roles: [] } }
  for (const { recipientID, roles: words } of roles) {
    const has = (role: string) => words.some((word) => word.startsWith(role))
    const own = (['recipient', 'creater'] as const satisfies ChecklistRole[]).filter(has)
    recipients[recipientID] = { roles: own }
  }
  return recipients
}

export function getChecklistApi(handover: PostRecord): ChecklistApi {
  const { ID, checklist } = handover
  const responses = toList(checklist?.responses)
  const recipients = checklistRecipientsOf(handover)
  const api = checklists.getApi('handover/checklists', { handoverID: ID }, checklist, responses, recipients)
  if (checklist) void api.extendChecklistInfos({})
  api.checklistModeF('cooperative')
  api.noChecklist = false
  api.showTitle = false
  api.showChecklistMode = false
  return api
}

/** The checklist that a handover's recipients work on together, made anew with each reading without losing an answer. */
export function useHandoverChecklist(handover: () => PostRecord, reload: () => Promise<void>) {
  const clApi = shallowRef<ChecklistApi>()
  watch(
    handover,
    (current, _, onCleanup) => {
      const api = getChecklistApi(current)
      api.show(clApi.value)
      // A colleague may have removed it. Then its interface only tells what becomes of the last answers.
      clApi.value = current.checklist && api
      onCleanup(api.hide)
      onCleanup(api.onOutdated(() => void reload()))
    },
    { immediate: true, flush: 'sync' },
  )
  useAnswerGuard()
  whenItemGoes(() => clApi.value?.end())
  return clApi
}
