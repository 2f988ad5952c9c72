import { computed, type Ref } from 'vue'
import type { FormInput } from '@/common/form/formInput'
import { useLoadOnce } from '@/core/http/useLoad'
import { t } from '@/i18n/lang'
import { loadCustomFields } from '../../fields/dataTypes/customFields'
import { repairApi } from '../../fields/dataTypes/dataTypeApi'
import type { TaskRecord } from '../../item/taskRecord'
import { inherited } from '../model/typeDefaults'
import type { FormState } from './formState'

const valuesOf = async (item?: TaskRecord) =>
  item?.customFieldPoolID ? repairApi.listCustomFieldValues(item) : []

/** The fields that a repair type adds, with the values of the `stored` item that fills the form. */
export function useCustomFields(
  { form, kind, path, params }: FormState,
  input: FormInput,
  stored: Readonly<Ref<TaskRecord | undefined>>,
) {
  const dataTypeID = computed(() => {
    if (form.type !== 'REPAIR' || !form.zubID) return undefined
    const { categoryID, dataTypeID: answered } = stored.value ?? {}
    // What was answered stays with the order, whatever has become of its type since.
    const keepsType = (form.category[0]?.ID ?? 0) === categoryID
    if ((answered && keepsType) || !kind.value.tree?.isResolved) return answered
    return inherited(path.value, 'dataTypeID')
  })

  async function read() {
    const ID = dataTypeID.value
    if (!ID) return { dataType: null, values: [] }
    const [dataType, values] = await Promise.all([repairApi.dataTypeInfo(ID), valuesOf(stored.value)])
    return { dataType, values }
  }
  const subject = () => [dataTypeID.value, stored.value?.customFieldPoolID].join()
  const { data, failure, reload } = useLoadOnce(readForSend, subject, {
    // What has been entered stays until the next type's fields are there, which may be the same. No type is known at first.
    take(known) {
      const { dataType, values } = known
      if (dataType) input.fill(() => (form.customFields = loadCustomFields(dataType, values)))
      return known
    },
  })
  function readForSend() {
    const reading = read()
    // A failure is for `problem` to tell.
    input.awaits(reading.catch(() => undefined))
    return reading
  }

  const problem = computed(() =>
    failure.value === undefined
      ? undefined
      : t('The further fields of this type could not be loaded.', 'tasks'),
  )
  let newest: { pool?: number; values: ReturnType<typeof valuesOf> } | undefined

  return {
    dataTypeID,
    /** Those of the present type, once they have been read. */
    fields: computed(() => (data.value?.dataType ? form.customFields : [])),
    problem,
    /** Why nothing can be sent without them. An item that keeps its type keeps its values as well. */
    obstacle: () =>
      params.edit && dataTypeID.value === stored.value?.dataTypeID ? undefined : problem.value,
    reload,

    /** Asks what others have stored since, while the item itself is read again. */
    askForNewest(): void {
      if (!data.value?.dataType) return
      newest = { pool: stored.value?.customFieldPoolID, values: valuesOf(stored.value) }
      // Whoever uses them hears of a failure.
      newest.values.catch(() => undefined)
    },

    async catchUp(item: TaskRecord): Promise<void> {
      const dataType = data.value?.dataType
      // A draft of the item says what has been entered, and not what was stored.
      if (!dataType || item.taskID !== stored.value?.taskID) return
      const values = await (newest?.pool === item.customFieldPoolID ? newest.values : valuesOf(item))
      input.catchUp({ customFields: loadCustomFields(dataType, values) })
    },
  }
}
