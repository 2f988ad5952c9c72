import { shallowRef } from 'vue'
import { isChecklist, type AttachmentRecord } from '@/common/attachments/attachmentRecord'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { uploads } from '@/common/uploads/uploads'
import { removeChecklist } from '../../checklist/editor/removeChecklist'
import { contentsOf } from '../../checklist/engine/contents'
import { isFilled } from '../../checklist/engine/validation'
import type { WireChecklist } from '../../checklist/wire'
import { checklistOf, getChecklistApi } from '../../item/itemChecklist'
import type { TaskRecord } from '../../item/taskRecord'
import { storedKindOf } from '../model/applyItem'
import { hasMoreThanOneRecipient } from '../model/typeDefaults'
import type { FormState } from './formState'

/** The item's files and its checklist, which is stored by itself and then attached as a hidden reference. */
export function createFormAttachments({ form, params }: FormState, hasChecklistChanged: () => boolean) {
  const uploadApi = uploads.getApi('tasks/attachement', { zubID: form.zubID })
  /** The stored item that fills the form. */
  let adopted: { item: TaskRecord; cleanCopy: boolean } | undefined
  const checklistApi = shallowRef(params.edit ? undefined : openChecklist(form.type))
  let reference: AttachmentRecord | undefined
  /** The checklist of the edited item, which others answer meanwhile, and what refers to it. */
  let own: { checklist?: WireChecklist; reference?: AttachmentRecord } | undefined
  /** The stored checklist belongs to this form's draft alone, and so may be changed in place. */
  let draftOnceSubmitted = false
  /** The keys of the quests that came with a stored item. The member has written the others, and those of a draft. */
  let adoptedQuests: number[] = []

  /** With what the stored item has, or blank. */
  function openChecklist(type: string) {
    const api = getChecklistApi(
      adopted ? { ...adopted, item: { ...adopted.item, type } } : { subject: { zubID: form.zubID, type } },
    )
    api?.setUploadApi(uploadApi)
    return api
  }

  /** Goes on with what a stored item has, and what the member has added. */
  function adopt(item: TaskRecord, transfer?: TemplateRecord['transfer']): void {
    const poolId = transfer ? undefined : item.attachementPoolID || undefined
    uploadApi.adopt({ poolId, transferID: transfer?.ID }, item.attachements, item.isTemplate)
    const { transferID } = uploadApi.getSubject()
    reference = transferID ? undefined : uploadApi.uploaded.findLast(isChecklist)
    const checklist = checklistOf(item)
    const isEdited = params.edit !== undefined && storedKindOf(item) === item.type
    own = isEdited ? { checklist: checklist ?? undefined, reference } : undefined
    draftOnceSubmitted = false

    adopted = { item, cleanCopy: Boolean(transfer) }
    const api = openChecklist(storedKindOf(item))
    const written =
      checklistApi.value?.checklist.quests.filter(
        ({ key, quest }) => quest && !adoptedQuests.includes(key),
      ) ?? []
    checklistApi.value = api
    if (!api) return
    api.isWalkSetup = params.isWalkSetup
    // A draft has kept the rows that nobody has filled yet. Nor does the item have them.
    if (!own?.checklist)
      api.checklist.quests.filter((quest) => !isFilled(quest)).forEach((quest) => delete quest.ID)
    adoptedQuests = item.isDraft ? [] : api.checklist.quests.map(({ key }) => key)
    api.checklist.quests.push(...written.map(({ ID, formerQuestID, checklistID, ...quest }) => quest))
    if (written.length) api.noChecklist = false
  }

  /** The checklist that the edited item has now is the one that a save replaces. */
  function catchUp(item: TaskRecord): void {
    const present = checklistOf(item)
    if (!present) return
    checklistApi.value?.succeed(present, own && (own.checklist ?? { quests: [] }))
    if (own) own.checklist = present
  }

  /** After the form has become another kind. What the member has written so far stays. */
  function renewChecklist(): void {
    const former = checklistApi.value?.checklist
    checklistApi.value = openChecklist(form.type)
    // Rows that nobody has filled are of the former kind. The editor begins with those of the new one.
    const quests = former?.quests.filter((quest) => quest.ID || isFilled(quest))
    checklistApi.value?.changeChecklist({ ...former, ...(quests && { quests }) })
  }

  function setHasChecklist(isOn: boolean): void {
    const api = checklistApi.value
    if (api && isOn) api.noChecklist = false
    else if (api) void removeChecklist(api)
  }

  function checkChecklist(): void {
    const api = checklistApi.value
    if (!api || api.noChecklist) return
    api.hideErrors = false
    api.validateChecklist()
  }

  function isChecklistBad(): boolean {
    const api = checklistApi.value
    return api !== undefined && !api.noChecklist && api.checklistErrors.length > 0
  }

  const mode = () => (hasMoreThanOneRecipient(form) ? form.taskType : 'alone')

  async function refer(checklist: object): Promise<void> {
    const options = { hidden: true, replaced: reference }
    reference = await uploadApi.addReference(checklist, 'checklist', options)
  }

  async function storeChecklist(isDraft: boolean): Promise<void> {
    const api = checklistApi.value
    if (!api || api.noChecklist) {
      if (reference) await uploadApi.remove(reference)
      reference = undefined
      draftOnceSubmitted = false
      return
    }
    if (own?.checklist && !isDraft && !hasChecklistChanged()) {
      // The copy of a draft may have taken its place.
      if (reference !== own.reference) await refer(own.checklist)
      own.reference = reference
      return
    }
    // The days of a series have one checklist. In place it takes the tags to each, and leaves alone what else was changed there.
    const keepList = isDraft ? draftOnceSubmitted : params.isWalkSetup
    draftOnceSubmitted = false
    api.checklistModeF(mode())
    const isForLater = own?.checklist !== undefined && !params.isWalkSetup
    const { checklist } = await api.submit({ keepList, allowEmptyQuests: true, isDraft, isForLater })
    if (!keepList) await refer(checklist)
    draftOnceSubmitted = isDraft && !isForLater
  }

  /** Stores the checklist, and gives the ticket by which the save attaches it and the files. */
  async function prepareFiles(isDraft: boolean): Promise<string | null | undefined> {
    await storeChecklist(isDraft)
    return uploadApi.prepareFiles(isDraft)
  }

  /** What the member can change here, beside the files. */
  function contents() {
    const api = checklistApi.value
    const quests = api && !api.noChecklist ? contentsOf(api.checklist) : []
    return { checklist: quests.length ? [mode(), ...quests] : [] }
  }

  /** An edited item's own one goes on by itself. */
  function keepChecklist() {
    const api = checklistApi.value
    if (!api || api.noChecklist || (own && !hasChecklistChanged())) return undefined
    return { checklist: api.checklist, before: own?.checklist }
  }

  /** `before` is that of the edited item, which others may have changed since. */
  function putBackChecklist({ checklist, before }: NonNullable<ReturnType<typeof keepChecklist>>): void {
    // The form may have become another kind before.
    if (!params.edit) renewChecklist()
    setHasChecklist(true)
    checklistApi.value?.changeChecklist(checklist)
    if (own?.checklist) checklistApi.value?.succeed(own.checklist, before ?? { quests: [] })
  }

  return {
    uploadApi,
    checklistApi,
    contents,
    adopt,
    catchUp,
    part: { read: keepChecklist, put: putBackChecklist },
    renewChecklist,
    setHasChecklist,
    checkChecklist,
    isChecklistBad,
    prepareFiles,
  }
}
