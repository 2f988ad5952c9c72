/*
 * Holds the state of the screen that manages a module's data types and custom fields. Both lists
 * come from one load and are narrowed to the chosen zub when read, so changing `zubID` needs no
 * request. Editing opens a sheet and deleting asks first; once either has gone through, the whole
 * load is repeated, which renews both lists together. The result is wrapped in `proxyRefs`, so its
 * users read and set members without `.value`.
 */
import { computed, proxyRefs, ref } from 'vue'
import { useItemAction } from '@/common/item/useItemAction'
import { useLoad } from '@/core/http/useLoad'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { dataTypeApi } from '../dataTypeApi'
import type { CustomFieldRecord, DataTypeModule, DataTypeRecord } from '../records'
import CustomFieldSheet from './CustomFieldSheet.vue'
import DataTypeSheet from './DataTypeSheet.vue'

interface Removal {
  headline: string
  text: string
  remove: () => Promise<unknown>
}

export function useManageDataTypesCtrl(module: DataTypeModule) {
  const load = useLoad(() =>
    Promise.all([dataTypeApi.listDataTypes(module), dataTypeApi.listCustomFields(module)]),
  )

  // Assets are guarded by a right of their own; "repair" and "guest" share the one for editing the
  // category tree.
  const action = module === 'asset' ? 'administrate' : 'editCategoryTree'
  const zubChoices = user
    .getSortedZubs()
    .filter(({ ID }) => rights.hasAccess(ID, module, action))
    .map(({ ID, name }) => ({ value: ID, label: name }))
  // Without a zub that the user may manage, it starts on the first one in the list, and without
  // any on 0, where only entries that belong to no zub are shown.
  const zubID = ref(zubChoices[0]?.value ?? user.getSortedZubs()[0]?.ID ?? 0)

  // An entry with `zubID` 0 belongs to no single zub and shows under each of them.
  const isShown = (entry: { zubID: number }) => !entry.zubID || entry.zubID === zubID.value
  const customFields = computed(() => load.data.value?.[1].filter(isShown) ?? [])

  // A dismissed sheet gives nothing truthy, so the lists are not loaded again for it.
  async function reloadIfSaved(sheet: DialogHandle<true>): Promise<void> {
    if (await unlessDismissed(sheet)) await load.reload()
  }

  // One action serves both kinds of deletion: the caller supplies the texts and, as `remove`, the
  // request to send after the confirmation.
  const removal = useItemAction({
    ask({ headline, text }: Removal) {
      const buttons = { confirm: t('Delete', 'asset'), cancel: t('Cancel', 'asset') }
      return askToConfirm({ headline, text, ...buttons, danger: true })
    },
    send: ({ remove }) => remove(),
    after: load.reload,
  })

  return proxyRefs({
    load,
    zubID,
    zubChoices,
    customFields,
    dataTypes: computed(() => load.data.value?.[0].filter(isShown) ?? []),

    editDataType: (dataType?: DataTypeRecord) =>
      reloadIfSaved(
        dialogs.open(DataTypeSheet, {
          module,
          zubID: zubID.value,
          dataType,
          // A function, so that the sheet gets the fields as they are when it asks, not as they
          // were when it opened.
          offered: () => customFields.value,
        }),
      ),
    editCustomField: (field?: CustomFieldRecord) =>
      reloadIfSaved(
        dialogs.open(CustomFieldSheet, {
          module,
          zubID: zubID.value,
          field,
        }),
      ),

    deleteDataType: ({ ID }: DataTypeRecord) =>
      removal.run({
        headline: t('Delete data type', 'asset'),
        text: t('Really want to delete this data type?', 'asset'),
        remove: () => dataTypeApi.deleteDataType(module, ID),
      }),
    deleteCustomField: ({ ID }: CustomFieldRecord) =>
      removal.run({
        headline: t('Delete custom field', 'asset'),
        text: t('Really want to delete this custom field?', 'asset'),
        remove: () => dataTypeApi.deleteCustomField(module, ID),
      }),
  })
}
