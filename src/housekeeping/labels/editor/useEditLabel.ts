/*
 * Runs the label editor: it holds the draft and the checklist, guards the input, and saves or
 * deletes the label. Saving validates first, then stores the checklist, then posts the label with
 * the checklist's ID, and finally closes the editor. The draft and clApi are separate states, so
 * validation, change tracking and catching up have to take care of both. When the label has been
 * changed elsewhere, catchUp brings the newer record into the open form.
 */
import { computed, ref } from 'vue'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import { listedByName } from '@/common/sending/listedByName'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useInputGuard } from '@/common/form/useInputGuard'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { contentsOf } from '@/tasks/checklist/engine/contents'
import { saveLabel, useLabelDeletion } from '../labelChanges'
import { getLabels } from '../labelsApi'
import { storedChecklist } from './conditions'
import { labelInWords } from './inWords'
import { getLabelChecklistApi } from './labelChecklist'
import { draftOf, type EditLabelOptions } from './labelDraft'
import { isBadWindow, payloadOf, problemOf } from './labelPayload'
import type { RoomType } from './roomTypes'

export interface EditLabelResult {
  labelsChanged: boolean
  /**
   * Missing after a deletion.
   */
  label?: LabelRecord
}

export function useEditLabel(
  options: EditLabelOptions,
  roomTypes: readonly RoomType[],
  close: (result: EditLabelResult) => void,
) {
  const { zubID, editLabel } = options
  const routines = qvFinishSetup.stateOf(options)?.routines ?? []
  const draft = ref(draftOf(options, routines, roomTypes))
  const clApi = getLabelChecklistApi(
    { zubID, labelID: draft.value.ID },
    storedChecklist(editLabel?.checklist),
  )

  const input = useInputGuard(() => draft.value, {
    inWords: labelInWords(options, routines),
    // The checklist lives outside the draft, so it is watched beside it under this name, which
    // hasChanged('checklist') asks for below.
    beside: () => ({ checklist: contentsOf(clApi.checklist) }),
  })

  /** As others have made it by now. */
  let present = editLabel
  function catchUp(now: LabelRecord): void {
    const checklist = storedChecklist(now.checklist)
    // Has to be read before present is replaced: it is the state that the newer checklist is
    // compared with.
    const before = storedChecklist(present?.checklist)
    present = now
    // What is switched off stands here alone.
    const { idleRoutines: _, ...stored } = draftOf({ ...options, editLabel: now }, routines, roomTypes)
    // idleRoutines is left out because a draft made from a record has none, and passing the empty
    // map on could cost the member what is waiting there.
    input.catchUp(stored)
    // Whoever has removed it wants none, and others may have done so, too.
    const isRemoved = before && (input.hasChanged('checklist') ? clApi.noChecklist : !checklist)
    clApi.noChecklist = isRemoved || (clApi.noChecklist && !checklist)
    // A checklist that is new since then has no earlier state, so an empty one stands in for it.
    if (checklist && !isRemoved) input.fill(() => clApi.succeed(checklist, before ?? { quests: [] }))
  }

  /** One that is left as it is goes on, with the answers that come in meanwhile. */
  async function storeChecklist(): Promise<number | undefined> {
    const { ID } = clApi.checklist
    // No checklist gives undefined, and an unchanged one with an ID gives that ID without a
    // request. A new or changed one is submitted, and its ID is taken from the answer.
    if (clApi.noChecklist || (ID && !input.hasChanged('checklist'))) return clApi.noChecklist ? undefined : ID
    const { checklist } = await clApi.submit({ isForLater: true })
    return toNumber(checklist.ID)
  }

  /** What is missing is only pointed out once saving has been tried. */
  const isChecked = ref(false)

  const message = computed(() => {
    if (!isChecked.value) return undefined
    const hasBadEntry =
      [draft.value.eta, draft.value.etd].some(isBadWindow) ||
      (!clApi.noChecklist && clApi.checklistErrors.length > 0)
    // A missing part is named first; the general text about bad entries appears only when nothing
    // is missing.
    return (
      problemOf(draft.value, roomTypes) ??
      (hasBadEntry ? t('Please check your entries.', 'housekeeping') : undefined)
    )
  })

  const saving = useFormSubmit({
    isValid() {
      // Must be set before message is read, as message stays undefined until then and the draft
      // would pass as valid. The checklist is validated before that for the same reason: message
      // looks at its errors.
      isChecked.value = true
      if (!clApi.noChecklist) clApi.validateChecklist()
      return !message.value
    },
    ...listedByName({
      edited: draft.value.ID,
      list: () => getLabels(options),
      catchUp,
      async save(ID): Promise<LabelRecord | undefined> {
        // The checklist goes first because the label is saved with its ID. If storing it fails,
        // the label is not posted.
        const checklistID = await storeChecklist()
        // The ID handed in replaces the draft's own.
        return saveLabel({ ...payloadOf({ ...draft.value, ID }, options, roomTypes), checklistID })
      },
    }),
    leave: (label) => close({ labelsChanged: true, label }),
  })

  const deletion = useLabelDeletion(options, () => close({ labelsChanged: true }))
  async function deleteEdited(): Promise<void> {
    const { ID, name } = draft.value
    // A new label or a copy has no ID, so there is nothing to delete.
    if (ID) await deletion.run({ ID, name })
  }

  return {
    draft,
    routines,
    clApi,
    isChecked,
    message,
    isSubmitting: saving.isSaving,
    save: saving.submit,
    deleteLabel: deleteEdited,
  }
}
