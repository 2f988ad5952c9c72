/*
 * Creates the state behind the result sheet and the checks and conversions around it. The fields
 * are built from the action's definitions and the item's stored values; input goes through
 * setFields, which may fill in tree defaults, then validate marks the errors and result shapes
 * what is sent. The functions says, isIn and inWords build the same fields from a newer item, to
 * compare it with the input or to put it in words.
 */
import { shallowReactive } from 'vue'
import { createFormInput } from '@/common/form/formInput'
import { saysSame } from '@/common/sending/written'
import { uploads } from '@/common/uploads/uploads'
import { t } from '@/i18n/lang'
import type { GenericFieldRecord } from '../fields/fieldRecord'
import { fieldText } from '../fields/fieldTexts'
import { hasValue, toGenericField, treeChoicesOf } from '../fields/fieldValues'
import { keyOf, type ActionField, type TaskActionRecord, type TaskRecord } from '../item/taskRecord'
import { tmToolType } from '../types/tmToolType'
import type { ActionResult } from './actionResult'
import { isFilledIn, resultFields, withTreeDefaults } from './resultRules'

const valueOf = ({ value, freetextValue }: GenericFieldRecord) => [value, freetextValue]

export type ResultForm = ReturnType<typeof createResultForm>

/** The input of the result sheet. It belongs to no component, because a "post" field leads away from the sheet. */
export function createResultForm(item: TaskRecord, action: TaskActionRecord) {
  /** A field that the item has already begins with what is there. */
  function toField(wire: ActionField, { additionalFields }: TaskRecord): GenericFieldRecord {
    // A hidden field keeps the action's own value, even if the item has stored one under that
    // name. For the others a stored null or undefined falls back to the action's value.
    const value = wire.type === 'hidden' ? wire.value : (additionalFields?.[wire.name] ?? wire.value)
    const meta = wire.type === 'post' ? { ...wire.meta, subject: item } : wire.meta
    return toGenericField({ ...wire, value, meta }, item.zubID)
  }
  const fieldsOf = (now: TaskRecord) => action.additionalFields.map((wire) => toField(wire, now))

  // Only the top level is reactive, so a change to a field must replace the fields array, as the
  // functions below do.
  const state = shallowReactive({
    text: '',
    isSubmitted: false,
    fields: fieldsOf(item),
  })
  const uploadApi = uploads.getApi('tasks/attachement', { ...keyOf(item), poolId: item.poolID })

  const input = createFormInput(() => ({ text: state.text, fields: state.fields.map(valueOf) }), {
    uploads: uploadApi,
  })

  // Text or one visible upload is enough. While uploadIsReady() is false, the result is not
  // reported as lacking.
  const lacksResult = () =>
    action.needsResult && !state.text && !uploadApi.visible.length && uploadApi.uploadIsReady()

  function applyTreeDefaults(field: GenericFieldRecord): void {
    const { key } = field.meta
    if (!key) return
    const [node] = treeChoicesOf(field)
    // With a node chosen, the defaults along its whole path apply; with the tree emptied, those of
    // the one node found under the key. An unknown path changes nothing.
    const path = node ? tmToolType.getPath(key, node.ID) : [tmToolType.get(key, item.zubID) ?? {}]
    state.fields = withTreeDefaults(state.fields, path ?? [])
  }

  function setFields(fields: GenericFieldRecord[]): void {
    // Fields are matched by position, so the new array must keep the order of the old one. The
    // comparison has to come before the assignment below, after which no tree would look changed.
    const changedTrees = fields.filter(
      ({ type, value }, index) => type === 'tree' && value !== state.fields[index]?.value,
    )
    state.fields = fields
    // Runs on the state the previous tree left behind, so if two changed trees set the same field,
    // the later one wins.
    changedTrees.forEach(applyTreeDefaults)
  }

  /** What the fields would begin with by now. */
  const says = (now: TaskRecord) => ({ fields: fieldsOf(now).map(valueOf) })
  /** Whether the item says by now what is entered here, and did not before. */
  function isIn(now: TaskRecord): boolean {
    const entered = { fields: state.fields.map(valueOf) }
    // With 24 stored at first and 80 entered, a newer item saying 80 gives true. If 80 was stored
    // from the start, the answer is false, as nothing shows that the input arrived. The free text
    // is not compared.
    return saysSame(says(now), entered) && !saysSame(says(item), entered)
  }
  const inWords = (now: TaskRecord): string =>
    fieldsOf(now)
      .filter(hasValue)
      .map((field) => `${field.label}: ${fieldText(field)}`)
      .join(', ')

  /** Puts the errors at the fields. */
  function validate(): boolean {
    const required = t('This field is required!', 'tasks')
    state.isSubmitted = true
    // Errors are worked out afresh, so one from an earlier attempt disappears once its field is
    // filled in. Optional fields get none.
    state.fields = state.fields.map((field) => ({
      ...field,
      error: field.optional || isFilledIn(field) ? undefined : required,
    }))
    return !lacksResult() && !state.fields.some(({ error }) => error)
  }

  /** The same whenever the member comes back to the action. */
  const ID = [item.taskID, item.dayID, action.action, action.userID].join()

  const result = (): ActionResult => ({
    text: state.text,
    ticket: uploadApi.ticket,
    additionalFields: state.fields.length ? resultFields(state.fields) : undefined,
  })

  return { ID, item, state, uploadApi, input, says, isIn, inWords, lacksResult, setFields, validate, result }
}
