import { asItIsNow } from '@/common/sending/readAgain'
import { DialogDismissed, SCREEN_LEFT } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { asStep } from '../actions/statusAction'
import { createPost } from '../fields/createPost'
import { toGenericField } from '../fields/fieldValues'
import { keyOf, type ActionField, type TaskActionRecord, type TaskRecord } from '../item/taskRecord'
import { readItemAgain } from '../item/readItemAgain'
import type { AskForResult } from './actionResult'
import { createResultForm, type ResultForm } from './resultForm'
import ResultSheet from './ResultSheet.vue'
import { asGiven, type WaitingAction } from './waitingAction'

/** The input of a sheet that had to give way to another screen, until the member comes back to that action. */
let interrupted: ResultForm | undefined

/** The member is led back to the item, which the action that needs the new one has changed by then. */
function createLinkedItem(item: TaskRecord, action: TaskActionRecord, field: ActionField): void {
  const link = { linkNature: item.type, ...keyOf(item), taskGroupID: item.taskGroupID }
  const waitingAction: WaitingAction = { item: { ...keyOf(item), history: item.history }, action }
  const meta = { zubID: item.zubID, ...toGenericField(field).meta }
  createPost(meta, { subject: item, link, waitingAction })
}

const openResultSheet: AskForResult = async (shown, action, write) => {
  const setsFields = action.additionalFields.length > 0
  const item = setsFields ? await asStep(shown, action, () => asItIsNow(readItemAgain(shown), shown)) : shown
  const fresh = createResultForm(item, action)
  const form = interrupted?.ID === fresh.ID ? interrupted : fresh
  interrupted = undefined

  const props = { item, form, action, write }
  const sheet: DialogHandle<void> = dialogs.open(ResultSheet, props)
  await sheet.result.catch((error: unknown) => {
    if (!(error instanceof DialogDismissed)) throw error
    if (error.reason === SCREEN_LEFT) interrupted = form
  })
  return undefined
}

/** Gets what an action needs before it is sent: a result, the values of its fields, or a new linked item. */
export const taskResultModal: AskForResult = async (item, action, write) => {
  const fields = action.additionalFields
  if (action.needsResult || fields.some(({ type }) => type !== 'hidden' && type !== 'post'))
    return openResultSheet(item, action, write)

  const [first] = fields
  if (first?.type !== 'post') return { additionalFields: fields.map(asGiven) }

  createLinkedItem(item, action, first)
  return undefined
}
