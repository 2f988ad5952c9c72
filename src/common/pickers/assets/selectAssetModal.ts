/*
 * Opens the asset sheet as a dialog and waits until the member picks an asset or leaves.
 */
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import AssetSheet from './AssetSheet.vue'
import type { PickedAsset } from './pickedAsset'
import type { AssetSearchOptions } from './useAssetSearch'

export const selectAssetModal = {
  /** The asset is null when the member goes back. */
  async open(options: AssetSearchOptions = {}): Promise<{ asset: PickedAsset | null }> {
    const sheet: DialogHandle<PickedAsset> = dialogs.open(AssetSheet, { options })
    // An undefined outcome becomes null here, so callers have one empty case to check.
    return { asset: (await unlessDismissed(sheet)) ?? null }
  },
}
