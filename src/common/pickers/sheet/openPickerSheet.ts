import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import { refsOf, type Picker, type SearchResult, type SheetConfig } from '../frame/picker'
import { createDraft, type Draft } from './draft'
import PickerSheet from './PickerSheet.vue'

/** However the member leaves the sheet, what they ticked counts. `show` opens a sheet with more controls. */
export async function openPickerSheet(
  picker: Picker,
  config: SheetConfig,
  show: (draft: Draft) => { result: Promise<unknown> } = (draft) => dialogs.open(PickerSheet, { draft }),
): Promise<SearchResult[] | undefined> {
  void picker.onFocusInput()
  const draft = createDraft(picker, config)
  const before = refsOf(picker.list)

  const isCancelled = await show(draft).result.then(
    () => false,
    (error: unknown) => error instanceof DialogDismissed && error.reason === 'cancel',
  )
  if (isCancelled) return undefined

  const added = draft.list.filter(({ ref }) => !before.has(ref))
  if (config.freetext === 'text') picker.freeTextQuery = added.length ? '' : draft.text.trim()
  if (config.autoselect !== false) picker.selectList(draft.list)
  return draft.list
}
