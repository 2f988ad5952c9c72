import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import { refsOf, type Picker, type SearchResult, type SheetConfig } from '../frame/picker'
import { createDraft, type Draft } from './draft'
import PickerSheet from './PickerSheet.vue'

/** However the member leaves the sheet, what they ticked or typed counts. `show` opens a sheet with more controls. */
export async function openPickerSheet(
  picker: Picker,
  config: SheetConfig,
  show: (draft: Draft) => { result: Promise<unknown> } = (draft) => dialogs.open(PickerSheet, { draft }),
): Promise<SearchResult[] | undefined> {
  void picker.onFocusInput()
  const draft = createDraft(picker, config)

  const dismissal = await show(draft).result.then(
    () => undefined,
    (error: unknown) => (error instanceof DialogDismissed ? error : undefined),
  )
  if (dismissal?.reason === 'cancel') return undefined

  const typed = draft.text.trim()
  // Without "Done", a word for which there are entries may only have been looked for.
  const wasSearch = dismissal && typed && picker.query(typed).length > 0
  const freeTag = draft.freeTagOf(typed)
  if (freeTag && !wasSearch) await draft.add(freeTag)

  const { list } = draft
  const before = refsOf(picker.list)
  const added = list.filter(({ ref }) => !before.has(ref))
  const isText = config.freetext === 'text' && (added.length > 0 || !wasSearch)
  const text = isText ? (added.length ? '' : typed) : undefined
  if (config.autoselect !== false) picker.selectList(list, text)
  return [...list]
}
