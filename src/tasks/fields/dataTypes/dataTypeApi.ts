/*
 * Sends the requests about data types and their custom fields. They all pass through `post`, which
 * turns a refused answer into a rejection; reads then check that the expected key is there before
 * they use it. `dataTypeApi` takes the module, which goes into the body or picks the base path,
 * while `repairApi` offers reads alone.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import { path } from '@/lib/path'
import { toList } from '@/lib/wire'
import {
  toCustomField,
  toDataType,
  type CustomFieldMeta,
  type CustomFieldType,
  type CustomFieldValueRecord,
  type DataTypeModule,
  type WireCustomField,
  type WireDataType,
} from './records'

export interface CustomFieldBody {
  name: string
  fieldType: CustomFieldType
  /**
   * Sent as a letter, not as a boolean.
   */
  isRequired: 'Y' | 'N'
  meta?: CustomFieldMeta
}

export interface DataTypeBody {
  dataTypeID: number | null
  name: string
  zubID: number
  customFieldsList: { customFieldID: number }[] | null
}

const post = <Answer>(endpoint: string, body?: object) =>
  ajax<Answer>(endpoint).post(body).then(ensureNotRefused)

/**
 * Every module other than "repair" goes to the asset paths: `saveDataType` posts to
 * `repairTypes/saveDataType` or `assetManagement/saveDataType`.
 */
const baseOf = (module: DataTypeModule) => (module === 'repair' ? 'repairTypes/' : 'assetManagement/')

/** The requests of the data-type manager. A refusal rejects. */
export const dataTypeApi = {
  async listDataTypes(module: DataTypeModule) {
    const answer = await post<{ listDataTypes?: WireDataType[] }>('customField/listDataTypes', { module })
    // Without `ensureHolds`, an answer that lacks the list would pass for an empty one.
    return toList(ensureHolds(answer, 'listDataTypes').listDataTypes).map(toDataType)
  },

  async listCustomFields(module: DataTypeModule) {
    const answer = await post<{ listCustomFields?: WireCustomField[] }>('customField/listCustomFields', {
      module,
    })
    return toList(ensureHolds(answer, 'listCustomFields').listCustomFields).map(toCustomField)
  },

  saveDataType: (module: DataTypeModule, form: DataTypeBody) =>
    post(`${baseOf(module)}saveDataType`, { ...form, module }),
  deleteDataType: (module: DataTypeModule, ID: number) => post(baseOf(module) + path`deleteDataType/${ID}`),

  createCustomField: (module: DataTypeModule, field: CustomFieldBody & { zubID: number }) =>
    post(`${baseOf(module)}createCustomField`, { ...field, module }),
  // Here the module shows only in the base path; the body is the field itself, including `cfID`.
  editCustomField: (module: DataTypeModule, field: CustomFieldBody & { cfID: number }) =>
    post(baseOf(module) + path`editCustomField/${field.cfID}`, field),
  deleteCustomField: (module: DataTypeModule, ID: number) =>
    post(baseOf(module) + path`deleteCustomField/${ID}`),
}

/** What forms and detail screens read. The last two serve assets as well. */
export const repairApi = {
  listDataTypes: () => dataTypeApi.listDataTypes('repair'),

  async dataTypeInfo(dataTypeID: number) {
    const answer = await post<{ dataTypeInfo?: WireDataType | null }>(
      path`customField/dataTypeInfo/${dataTypeID}`,
    )
    const { dataTypeInfo } = ensureHolds(answer, 'dataTypeInfo')
    // Null means that there is no data type, and `loadCustomFields` takes it as one without
    // fields.
    return dataTypeInfo ? toDataType(dataTypeInfo) : null
  },

  async listCustomFieldValues(item: { zubID: number; customFieldPoolID: number }) {
    const answer = await post<{ customFieldValuesList?: CustomFieldValueRecord[] }>(
      'customField/listCustomFieldValues',
      { zubID: item.zubID, poolID: item.customFieldPoolID },
    )
    // The records are passed on as they came; `loadCustomFields` converts their `customFieldID`
    // when it matches them.
    return toList(ensureHolds(answer, 'customFieldValuesList').customFieldValuesList)
  },
}
