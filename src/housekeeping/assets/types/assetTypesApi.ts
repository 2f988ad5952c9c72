/*
 * Sends changes to asset types and to the custom fields attached to them. Saving, re-parenting and
 * deleting go through postToAssets, whereas creation and the custom fields use the assetTypes
 * addresses and check the answer here with ensureNotRefused. Custom fields are converted to the
 * records that the tasks' fields use.
 */
import { postToAssets } from '@/common/assets/assetManagementApi'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { path } from '@/lib/path'
import { toFlag, toList } from '@/lib/wire'
import { toCustomField, type CustomFieldRecord, type WireCustomField } from '@/tasks/fields/dataTypes/records'

/** What an administrator sets on a type. */
export interface TypeSettings {
  name: string
  dataTypeID: number | null
  inheritCustomFields: boolean
}

export const assetTypesApi = {
  /** Without `typeID` it adds a type. */
  saveAssetType: (data: TypeSettings & { typeID?: number; parentID: number }) =>
    postToAssets('saveType', data),
  // Sends nothing but the data type, which may be null; name and inheritance are not part of this
  // request.
  saveParentAssetType: (typeID: number, dataTypeID: number | null) =>
    postToAssets('saveParentAssetType', { typeID, dataTypeID }),
  deleteAssetType: (assetTypeID: number, recursive: boolean) =>
    postToAssets('deleteType', { assetTypeID, recursive }),

  // Takes no dataTypeID, unlike saveAssetType, and nests the settings beside parentID instead of
  // sending them flat.
  createAssetType: (assetTypeData: Omit<TypeSettings, 'dataTypeID'>, parentID: number) =>
    ajax('assetTypes/').post({ assetTypeData, parentID }).then(ensureNotRefused),
}

export const assetTypeCustomFieldsApi = {
  /** Whether a field is required is up to the type alone. */
  async getAssetTypeCustomFields(typeID: number): Promise<CustomFieldRecord[]> {
    const answer = await ajax<{ customFields?: WireCustomField[] }>(
      path`assetTypes/${typeID}/customFields/`,
    ).get()
    // The order of the spread matters: required comes last so that the type's own flag overrides
    // what toCustomField has set.
    return toList(ensureNotRefused(answer).customFields).map((field) => ({
      ...toCustomField(field),
      required: toFlag(field.required),
    }))
  },

  updateAssetTypeCustomField: (typeID: number, fieldID: number, data: { required: boolean }) =>
    ajax(path`assetTypes/${typeID}/customFields/${fieldID}/`)
      .patch({ assetTypeCustomFieldData: data })
      .then(ensureNotRefused),
}
