/*
 * Reads and writes asset types and the custom fields that hang on them. Types can be changed in
 * two ways: by posts through `postToAssets`, or by requests to paths below `assetTypes/`, where
 * the method tells what happens. The custom fields of a type use the second way only, with paths
 * that extend that of their type.
 */
import { postToAssets } from '@/common/assets/assetManagementApi'
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import { path } from '@/lib/path'
import { readEach, toFlag } from '@/lib/wire'
import { toCustomField, type CustomFieldRecord, type WireCustomField } from '@/tasks/fields/dataTypes/records'

/** What an administrator sets on a type. */
export interface TypeSettings {
  name: string
  dataTypeID: number | null
  inheritCustomFields: boolean
}

/**
 * Each of these paths ends with a slash, so the next one can simply append to it: field 9 of type
 * 4 is at `assetTypes/4/customFields/9/`.
 */
const typePath = (typeID: number) => path`assetTypes/${typeID}/`
const fieldsPath = (typeID: number) => `${typePath(typeID)}customFields/`
const fieldPath = (typeID: number, fieldID: number) => fieldsPath(typeID) + path`${fieldID}/`

export const assetTypesApi = {
  /** Without `typeID` it adds a type. */
  saveAssetType: (data: TypeSettings & { typeID?: number; parentID: number }) =>
    postToAssets('saveType', data),
  // Sends the data type alone, also when it is null. The name and the inheritance are not part of
  // this request.
  saveParentAssetType: (typeID: number, dataTypeID: number | null) =>
    postToAssets('saveParentAssetType', { typeID, dataTypeID }),
  // `recursive` has no default, so each caller has to decide on it.
  deleteAssetType: (assetTypeID: number, recursive: boolean) =>
    postToAssets('deleteType', { assetTypeID, recursive }),

  // Takes no `dataTypeID`, unlike `saveAssetType`, and the parent stands beside the settings
  // instead of among them.
  createAssetType: (assetTypeData: Omit<TypeSettings, 'dataTypeID'>, parentID: number) =>
    ajax('assetTypes/').post({ assetTypeData, parentID }).then(ensureNotRefused),
  // The settings may be partial, but the parent is part of every request: leaving it out sends
  // null, not nothing.
  updateAssetType: (typeID: number, assetTypeData: Partial<TypeSettings>, parentID: number | null = null) =>
    ajax(typePath(typeID)).patch({ assetTypeData, parentID }).then(ensureNotRefused),
  /** Unlike `deleteAssetType`, it can take the type's fields along. */
  deleteAssetTypeWithFields: (typeID: number, cascadeCustomFields = false) =>
    ajax(typePath(typeID), { params: { cascadeCustomFields } }).delete().then(ensureNotRefused),
}

export const assetTypeCustomFieldsApi = {
  /** Whether a field is required is up to the type alone. */
  async getAssetTypeCustomFields(typeID: number): Promise<CustomFieldRecord[]> {
    const answer = await ajax<{ customFields?: WireCustomField[] }>(fieldsPath(typeID)).get()
    // The order matters: `required` comes after the spread, so it replaces whatever
    // `toCustomField` has made of it.
    return readEach(ensureHolds(answer, 'customFields').customFields, (field) => ({
      ...toCustomField(field),
      required: toFlag(field.required),
    }))
  },

  updateAssetTypeCustomField: (typeID: number, fieldID: number, data: { required: boolean }) =>
    ajax(fieldPath(typeID, fieldID)).patch({ assetTypeCustomFieldData: data }).then(ensureNotRefused),

  // Gives the answer as it comes, not converted to a record as in the list above.
  getAssetTypeCustomField: (typeID: number, fieldID: number) =>
    ajax(fieldPath(typeID, fieldID)).get().then(ensureNotRefused),
  createAssetTypeCustomField: (typeID: number, assetTypeCustomFieldData: object) =>
    ajax(fieldsPath(typeID)).post({ assetTypeCustomFieldData }).then(ensureNotRefused),
  deleteAssetTypeCustomField: (typeID: number, fieldID: number) =>
    ajax(fieldPath(typeID, fieldID)).delete().then(ensureNotRefused),
  // Several fields go out in one request, for type 4 to `assetTypes/4/customFields/sync/`.
  syncAssetTypeCustomFields: (typeID: number, assetTypeCustomFieldsData: object[]) =>
    ajax(`${fieldsPath(typeID)}sync/`)
      .put({ assetTypeCustomFieldsData })
      .then(ensureNotRefused),
}
