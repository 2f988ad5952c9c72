/*
 * Opens the general picker sheet with the recipient dialog as its content, handing that dialog the
 * draft it works on.
 */
import { dialogs } from '@/ui/dialogs/dialogs'
import type { Picker, SearchResult, SheetConfig } from '../frame/picker'
import { openPickerSheet } from '../sheet/openPickerSheet'
import RecipientSheet from './RecipientSheet.vue'

export function openRecipientSheet(picker: Picker, config: SheetConfig): Promise<SearchResult[] | undefined> {
  return openPickerSheet(picker, config, (draft) => dialogs.open(RecipientSheet, { draft }))
}
