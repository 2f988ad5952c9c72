/*
 * Holds the state and the actions for managing asset types: the trees with their selection, and
 * adding, editing, moving and deleting a type. Adding and editing share one sheet and differ only
 * in the `save` that they hand to it. Whatever is sent, `assetTypes` is refreshed afterwards,
 * since the trees are drawn from it. Moving and deleting also lean on the selection, for the root
 * and the parent of the type.
 */
import { computed, proxyRefs } from 'vue'
import { assetTypes, type AssetTypeRecord } from '@/common/assets/assetTypes'
import type { FormInput } from '@/common/form/formInput'
import { listBelow, listedByName } from '@/common/sending/listedByName'
import { ifPruned } from '@/common/sending/ifGone'
import { readPathAgain } from '@/common/sending/readAgain'
import { useItemAction } from '@/common/item/useItemAction'
import { useManagedTrees } from '@/common/trees/useManagedTrees'
import { useLoad } from '@/core/http/useLoad'
import { rights } from '@/core/rights/rights'
import { t } from '@/i18n/lang'
import { dataTypeApi } from '@/tasks/fields/dataTypes/dataTypeApi'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { dialogs } from '@/ui/dialogs/dialogs'
import { assetTypesApi, type TypeSettings } from './assetTypesApi'
import MoveTypeSheet from './MoveTypeSheet.vue'
import TypeSheet from './TypeSheet.vue'

/**
 * Just the fields that the sheet edits. A move sends them along too, because saving a new parent
 * goes through the same call as saving the settings.
 */
const settingsOf = ({ name, dataTypeID, inheritCustomFields }: AssetTypeRecord) => ({
  name,
  dataTypeID,
  inheritCustomFields,
})

/** Nothing after a no. */
async function askHowToDelete(type: AssetTypeRecord): Promise<'delete' | 'recursive' | undefined> {
  const recursive: ConfirmButton = {
    id: 'recursive',
    text: t('Also delete sub asset types', 'asset'),
    variant: 'danger',
  }
  const buttons: ConfirmButton[] = [
    { id: 'cancel', text: t('Cancel', 'asset') },
    { id: 'delete', text: t('Delete', 'asset'), variant: 'danger' },
    ...(type.children.length ? [recursive] : []),
  ]
  const headline = t('Delete asset type', 'asset')
  const text = t('Do you want to delete this asset type for everyone?', 'asset')
  const { id } = await confirmModal.open({ headline, text, buttons }).result
  // Cancel comes back as an ID of its own and is turned into undefined here, like any ID other
  // than the two that delete.
  return id === 'delete' || id === 'recursive' ? id : undefined
}

interface Removal {
  ID: number
  type: AssetTypeRecord
  parentID: number
}

interface Sheet {
  title: string
  settings: TypeSettings
  isRoot?: boolean
  edited?: number
  /** Where a new type is listed. */
  parentID: number
  save: (settings: TypeSettings, typeID: number | undefined) => Promise<unknown>
}

export function useAssetTypeCtrl() {
  const refresh = () => assetTypes.refresh()
  // Only trees in which the member may administrate assets are managed here.
  const { roots, selectedID, path, selected, parent } = useManagedTrees(assetTypes, (zubID) =>
    rights.hasAccess(zubID, 'asset', 'administrate'),
  )
  const listDataTypes = useLoad(() => dataTypeApi.listDataTypes('asset'))

  /** The sheet stays open until `save` has gone through. */
  function openTypeSheet({ title, settings, isRoot = false, edited, parentID, save }: Sheet) {
    const sending = (form: TypeSettings, input: FormInput) => ({
      ...listedByName({
        edited,
        list: () => listBelow(assetTypes, parentID),
        // The refresh is part of the promise, so saving counts as done only once the list has been
        // read again.
        save: (typeID) => save({ ...form, name: form.name.trim() }, typeID).then(refresh),
      }),
      async catchUp() {
        // A new type has no `edited`, so there is nothing to read. Otherwise the path ends with
        // the type itself, and its present settings go to the form.
        const type = edited && (await readPathAgain(assetTypes, edited)).at(-1)
        if (type) input.catchUp(settingsOf(type))
      },
    })
    const zubId = selected.value?.zubID
    dialogs.open(TypeSheet, { title, settings, isRoot, zubId, dataTypes: listDataTypes, sending })
  }

  function add({ ID: parentID }: AssetTypeRecord): void {
    openTypeSheet({
      title: t('Add asset type', 'asset'),
      settings: { name: '', dataTypeID: null, inheritCustomFields: true },
      parentID,
      save(entered, typeID) {
        const { dataTypeID, ...settings } = entered
        // A new type without a data type is created by a call that leaves the field out. With data
        // type 5, or once a `typeID` is known, it goes through the general save, and the ID makes
        // that save hit the existing type instead of making another.
        return typeID || dataTypeID
          ? assetTypesApi.saveAssetType({ ...entered, parentID, ...(typeID && { typeID }) })
          : assetTypesApi.createAssetType(settings, parentID)
      },
    })
  }

  function edit(type: AssetTypeRecord): void {
    // A path runs from the root down to the type, so the last but one is the parent: in 4, 9, 12
    // the parent of 12 is 9. A root stands alone in its path and gets 0.
    const parentOf = ({ ID }: AssetTypeRecord) => assetTypes.getPath(ID)?.at(-2)?.ID ?? 0
    const parentID = parentOf(type)
    openTypeSheet({
      title: t('Edit asset type', 'asset'),
      settings: settingsOf(type),
      isRoot: !parentID,
      edited: type.ID,
      parentID,
      // The parent is looked up again on saving, so a type that was moved while the sheet was open
      // stays where it is now. For a root only the data type is sent.
      save: (settings) =>
        parentID
          ? assetTypesApi.saveAssetType({ ...settings, typeID: type.ID, parentID: parentOf(type) })
          : assetTypesApi.saveParentAssetType(type.ID, settings.dataTypeID),
    })
  }

  function move(type: AssetTypeRecord): void {
    const [root] = path.value
    // A root has no parent and cannot be moved.
    if (!root || !parent.value) return
    async function save(parentID: number): Promise<void> {
      // Read anew so that the move does not write back settings that have changed since the tree
      // was loaded. Where the path comes back empty, the settings at hand are sent.
      const now = (await readPathAgain(assetTypes, type.ID)).at(-1) ?? type
      await assetTypesApi.saveAssetType({ ...settingsOf(now), typeID: type.ID, parentID })
      await refresh()
    }
    dialogs.open(MoveTypeSheet, { type, root, parent: parent.value, save })
  }

  const removal = useItemAction({
    ask: ({ type }: Removal) => askHowToDelete(type),
    send: ({ ID }, choice) => assetTypesApi.deleteAssetType(ID, choice === 'recursive'),
    findOut: ({ ID }) => ifPruned(assetTypes, ID),
    after({ parentID }) {
      // Selects the parent before the refresh, so that the selection does not point to a type that
      // the new trees no longer hold.
      selectedID.value = parentID
      return refresh()
    },
  })

  return proxyRefs({
    roots,
    selectedID,
    path,
    selected,
    parent,
    /** The nearest type on the path that has a data type: the selected one, or the one it inherits from. */
    dataTypeHolder: computed(() => path.value.findLast(({ dataTypeID }) => dataTypeID)),
    add,
    edit,
    move,
    // The parent is noted before anything is sent, as it can no longer be looked up once the type
    // is gone. It is 0 for a root.
    remove: (type: AssetTypeRecord) => removal.run({ ID: type.ID, type, parentID: parent.value?.ID ?? 0 }),
  })
}
