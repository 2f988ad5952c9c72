import { onScopeDispose, shallowRef, watch } from 'vue'
import { user } from '@/core/session/user'
import { toList } from '@/lib/wire'
import { checklists } from '@/tasks/checklist/checklists'
import type { ChecklistApi } from '@/tasks/checklist/engine/ChecklistApi'
import type { ChecklistRecipients, ChecklistRole } from '@/tasks/checklist/records'
import { sendAfterLeaving, takeBack } from '@/tasks/detail/checklist/sendAfterLeaving'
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

function getChecklistApi(handover: PostRecord): ChecklistApi | undefined {
  const { ID, checklist } = handover
  if (!checklist) return undefined
  const responses = toList(checklist.responses)
  const recipients = checklistRecipientsOf(handover)
  const api = checklists.getApi('handover/checklists', { handoverID: ID }, checklist, responses, recipients)
  void api.extendChecklistInfos({})
  api.checklistModeF('cooperative')
  api.noChecklist = false
  api.showTitle = false
  api.showChecklistMode = false
  return api
}

/** The checklist that a handover's recipients work on together, made anew with each reading without losing an answer. */
export function useHandoverChecklist(handover: () => PostRecord) {
  const clApi = shallowRef<ChecklistApi>()
  const key = `handover,${handover().ID}`
  watch(
    handover,
    (current) => {
      const api = getChecklistApi(current)
      api?.carryOver(clApi.value ?? takeBack(key))
      clApi.value = api
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => clApi.value && void sendAfterLeaving(clApi.value, key))
  return clApi
}
