import { shallowReactive } from 'vue'
import { createFormInput } from '@/common/form/formInput'
import { uploads } from '@/common/uploads/uploads'
import { t } from '@/i18n/lang'
import type { ActionResult } from './actionResult'
import type { GenericFieldRecord } from '../fields/fieldRecord'
import { toGenericField, treeChoicesOf } from '../fields/fieldValues'
import { keyOf, type ActionField, type TaskActionRecord, type TaskRecord } from '../item/taskRecord'
import { tmToolType } from '../types/tmToolType'
import { isFilledIn, resultFields, withTreeDefaults } from './resultRules'

export type ResultForm = ReturnType<typeof createResultForm>

/** The input of the result sheet. It belongs to no component, because a "post" field leads away from the sheet. */
export function createResultForm(item: TaskRecord, action: TaskActionRecord) {
  const toField = (wire: ActionField) =>
    toGenericField(
      wire.type === 'post' ? { ...wire, meta: { ...wire.meta, subject: item } } : wire,
      item.zubID,
    )

  const state = shallowReactive({
    text: '',
    isSubmitted: false,
    fields: action.additionalFields.map(toField),
  })
  const uploadApi = uploads.getApi('tasks/attachement', { ...keyOf(item), poolId: item.poolID })

  const says = () => ({
    text: state.text,
    fields: state.fields.map(({ value, freetextValue }) => [value, freetextValue]),
  })
  const input = createFormInput(says, { uploads: uploadApi })

  const lacksResult = () =>
    action.needsResult && !state.text && !uploadApi.visible.length && uploadApi.uploadIsReady()

  function applyTreeDefaults(field: GenericFieldRecord): void {
    const { key } = field.meta
    if (!key) return
    const [node] = treeChoicesOf(field)
    const path = node ? tmToolType.getPath(key, node.ID) : [tmToolType.get(key, item.zubID) ?? {}]
    state.fields = withTreeDefaults(state.fields, path ?? [])
  }

  function setFields(fields: GenericFieldRecord[]): void {
    const changedTrees = fields.filter(
      ({ type, value }, index) => type === 'tree' && value !== state.fields[index]?.value,
    )
    state.fields = fields
    changedTrees.forEach(applyTreeDefaults)
  }

  /** Puts the errors at the fields. */
  function validate(): boolean {
    const required = t('This field is required!', 'tasks')
    state.isSubmitted = true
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

  return { ID, state, uploadApi, input, lacksResult, setFields, validate, result }
}
