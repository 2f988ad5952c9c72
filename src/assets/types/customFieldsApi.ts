/*
 * Reads and writes custom fields on their own, independent of any asset type. The list and the
 * creation use the common path, the rest goes through `field`. Only the list is converted to
 * records.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import { path } from '@/lib/path'
import { readEach } from '@/lib/wire'
import {
  toCustomField,
  type CustomFieldRecord,
  type DataTypeModule,
  type WireCustomField,
} from '@/tasks/fields/dataTypes/records'

/**
 * Field 5 is at `customFields/5/`; the caller adds the method.
 */
const field = (ID: number) => ajax(path`customFields/${ID}/`)

/** The zubs' libraries of custom fields. A refusal rejects. */
export const customFieldsApi = {
  async getCustomFields(module?: DataTypeModule, zubID?: number): Promise<CustomFieldRecord[]> {
    const params = { zubID, module }
    const answer = await ajax<{ customFields?: WireCustomField[] }>('customFields/', { params }).get()
    return readEach(ensureHolds(answer, 'customFields').customFields, toCustomField)
  },

  getCustomField: (ID: number) => field(ID).get().then(ensureNotRefused),
  // Without a zub this sends an explicit null, whereas the list above passes undefined on.
  createCustomField: (customFieldData: object, module: DataTypeModule, zubID: number | null = null) =>
    ajax('customFields/').post({ customFieldData, module, zubID }).then(ensureNotRefused),
  updateCustomField: (ID: number, customFieldData: object) =>
    field(ID).patch({ customFieldData }).then(ensureNotRefused),
  deleteCustomFiled: (ID: number) => field(ID).delete().then(ensureNotRefused),
}
