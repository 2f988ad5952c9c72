import { computed, watch } from 'vue'
import type { FormInput } from '@/common/form/formInput'
import { useLoadOnce } from '@/core/http/useLoad'
import { loadCustomFields } from '../../fields/dataTypes/customFields'
import { repairApi } from '../../fields/dataTypes/dataTypeApi'
import type { TaskRecord } from '../../item/taskRecord'
import { inherited } from '../model/typeDefaults'
import type { FormState } from './formState'

/** The fields that a repair type adds, filled with the edited item's values. */
export function useCustomFields(
  { form, kind, path }: FormState,
  input: FormInput,
  stored: () => TaskRecord | undefined,
) {
  const dataTypeID = computed(() => {
    if (form.type !== 'REPAIR' || !form.zubID) return undefined
    return kind.value.tree?.isResolved ? inherited(path.value, 'dataTypeID') : stored()?.dataTypeID
  })

  async function read(itemNow: () => TaskRecord | undefined) {
    const dataType = dataTypeID.value ? await repairApi.dataTypeInfo(dataTypeID.value) : null
    const item = itemNow()
    const hasValues = dataType?.customFields.length && item?.customFieldPoolID
    return loadCustomFields(dataType, hasValues ? await repairApi.listCustomFieldValues(item) : null)
  }
  const { data, failure, reload } = useLoadOnce(() => read(stored), dataTypeID)
  watch(data, (fields = []) => input.fill(() => (form.customFields = fields)))

  return {
    dataTypeID,
    hasFailed: computed(() => failure.value !== undefined),
    reload,
    /** Takes over the values that others have stored since. */
    async catchUp(item: TaskRecord): Promise<void> {
      if (form.customFields.length) input.catchUp({ customFields: await read(() => item) })
    },
  }
}
