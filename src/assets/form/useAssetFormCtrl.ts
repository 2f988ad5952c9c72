/*
 * Runs the asset form from the first state to the saved asset. The reactive form is shared by all
 * parts: loading the custom fields of the chosen type writes into it, the errors are computed from
 * it, and the save body is built from it. On submit the fields must have been loaded and validated
 * before the body is made. Whether form.ID is set separates the two paths: an edit catches up with
 * the stored asset and is announced, while a new asset can be recognised among the newest ones.
 */
import { computed, proxyRefs, reactive, ref, toRef, watch } from 'vue'
import type { AssetConfiguration } from '@/common/assets/assetConfiguration'
import { assetManagementApi } from '@/common/assets/assetManagementApi'
import { toAsset, type AssetRecord } from '@/common/assets/assetRecord'
import { createFormInput } from '@/common/form/formInput'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { readAgain } from '@/common/sending/readAgain'
import { uploads } from '@/common/uploads/uploads'
import { useKeptInput } from '@/common/form/useKeptInput'
import { useLoadOnce } from '@/core/http/useLoad'
import { appHistory } from '@/core/navigation/appHistory'
import { roomLocations } from '@/core/reference/roomLocations'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { announceEdit } from '@/shell/items/itemEvents'
import { loadCustomFields, type CustomFormField } from '@/tasks/fields/dataTypes/customFields'
import { repairApi } from '@/tasks/fields/dataTypes/dataTypeApi'
import { assetTypeCustomFieldsApi } from '../types/assetTypesApi'
import { toForm, type FormMode } from './assetForm'
import { assetInWords } from './inWords'
import { newestAssets } from './newestAssets'
import { saveBodyOf } from './saveBody'
import { errorsOf, isMissing, requiredText } from './validation'

export interface FormSource {
  mode: FormMode
  /** For a new asset, an empty record of its zub. */
  asset: AssetRecord
  configuration: AssetConfiguration
}

function filesOf({ mode, asset }: FormSource) {
  const uploadApi = uploads.getApi('assetManagement/attachment', { zubID: asset.zubID })
  // The attachments of a replaced asset stay with it.
  if (mode !== 'replace' && asset.attachementPool)
    uploadApi.adopt(
      { assetID: asset.ID, poolId: asset.attachementPool.ID },
      asset.attachements,
      mode === 'copy',
    )
  return uploadApi
}

async function readFields(typeID: number | null, asset: AssetRecord): Promise<CustomFormField[]> {
  const customFields = typeID ? await assetTypeCustomFieldsApi.getAssetTypeCustomFields(typeID) : []
  // Stored values are requested only if the type has fields and the asset has a pool of values.
  // Otherwise the fields are built with an empty list of values, and without a type neither
  // request is made.
  const hasValues = customFields.length > 0 && asset.customFieldPoolID > 0
  return loadCustomFields({ customFields }, hasValues ? await repairApi.listCustomFieldValues(asset) : [])
}

function createForm(source: FormSource) {
  const form = reactive({ ...toForm(source.asset, source.mode), customFields: [] as CustomFormField[] })
  const uploadApi = filesOf(source)
  const inWords = assetInWords(source.configuration)
  // There is only one who is responsible.
  const input = createFormInput(() => form, { inWords, choice: ['recipientList'], uploads: uploadApi })
  return { form, uploadApi, input }
}

export function useAssetFormCtrl(source: FormSource) {
  const { form, uploadApi, input } = useKeptInput(() => createForm(source), {
    isEdit: source.mode === 'edit',
  })
  const customFields = toRef(form, 'customFields')
  const submitted = ref(false)

  const fieldsLoad = useLoadOnce(
    () => readFields(form.assetTypeID, source.asset),
    () => form.assetTypeID,
  )
  // The sync flush puts the fields into the form the moment they are loaded. isValid reads them
  // directly after its reload, and with a later flush it could still see the old list and pass
  // over required fields. When the data is undefined, the list is emptied.
  watch(fieldsLoad.data, (loaded = []) => input.fill(() => (form.customFields = loaded)), { flush: 'sync' })

  const counter = computed(() =>
    source.configuration.counterTypes.find(({ key }) => key === form.counterType),
  )
  // Nothing is marked before the first submit. From then on the errors follow each change of the
  // form.
  const errors = computed(() => (submitted.value ? errorsOf(form, counter.value) : {}))

  useLossPreventer({ isDirty: input.hasEntries })

  async function isValid(): Promise<boolean> {
    // This has to come before the errors are read below. Until it is set they are an empty object,
    // and a form without a name would pass.
    submitted.value = true
    // Saving without the type's fields would pass over the required ones and wipe the stored values.
    if (!fieldsLoad.data.value) await fieldsLoad.reload()
    // Returning false would stop the save without a word, so the failure is thrown for the submit
    // to show.
    if (fieldsLoad.failure.value instanceof Error) throw fieldsLoad.failure.value
    const lacksValues = customFields.value.some(isMissing)
    if (lacksValues) {
      // The message of a custom field sits on the field itself, while `errors` covers only the
      // form's own keys. The other fields are passed on unchanged.
      customFields.value = customFields.value.map((field) =>
        isMissing(field) ? { ...field, error: requiredText(field.label) } : field,
      )
    }
    // Fields that have not been loaded block the save as well, even where there was no failure to
    // throw.
    return Boolean(!lacksValues && fieldsLoad.data.value && !Object.keys(errors.value).length)
  }

  /** Takes over what others have changed in the edited asset. */
  async function catchUp(): Promise<void> {
    const asset = await readAgain(assetManagementApi.getAssetDetail(form.ID))
    input.catchUp(toForm(asset, 'edit'))
    // This comes after the first catch-up because it takes the type from the form, which that step
    // may have changed. The fields on display and their values then belong to the same type.
    if (form.customFields.length) input.catchUp({ customFields: await readFields(form.assetTypeID, asset) })
  }

  const saving = useFormSubmit({
    isValid,
    uploads: uploadApi,
    storedFiles: async (asset) => asset && (await assetManagementApi.getAssetDetail(asset.ID)).attachements,
    // A new asset has the ID 0 and no stored state to catch up with.
    catchUp: () => form.ID && catchUp(),
    newest: () => (form.ID ? undefined : newestAssets),
    idOf: (asset: AssetRecord | undefined) => asset?.ID,
    // If the asset has arrived already, say with the ID 9, the body names assetID 9 and updates
    // that one instead of creating a second.
    async send(arrived) {
      // The asset that it replaces has been told of it by then.
      const saved = arrived ? { ...form, ID: arrived.ID, replacedAssetID: 0 } : form
      // What an unchanged type no longer asks for was answered all the same.
      const isUnasked = form.ID && form.assetTypeID === source.asset.assetTypeID && !customFields.value.length
      // With undefined the stored values stay untouched. A changed type or a new asset sends its
      // list even when it is empty.
      const answers = isUnasked ? undefined : customFields.value
      // The files are prepared first, since the body carries the ticket that this returns.
      const body = saveBodyOf(saved, answers, await uploadApi.prepareFiles(false))
      const { asset } = await assetManagementApi.saveAsset(body)
      return asset && toAsset(asset)
    },
    excerpt: () => [form.name, roomLocations.find(form.locationID ?? 0)?.name].filter(Boolean).join(', '),
    onSaved: (asset) => asset && form.ID && announceEdit(asset),
    leave: () => appHistory.leaveTo('/assets'),
  })

  return proxyRefs({
    form,
    errors,
    customFields,
    fieldsLoad,
    /** The chosen type has fields of its own, or they are still to be read. */
    mayHaveFields: computed(
      () => Boolean(form.assetTypeID) && (customFields.value.length > 0 || !fieldsLoad.data.value),
    ),
    uploadApi,
    submit: saving.submit,
    isSaving: saving.isSaving,
  })
}
