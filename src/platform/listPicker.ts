/*
 * Shows a list of choices in the phone's native action sheet and resolves to the value behind the
 * tapped entry. A pick goes to `appLock.ask` as a callback, then through the `opensOnce` guard,
 * and only then is the plugin loaded and the sheet shown.
 */
import { appLock } from '@/lib/appLock'
import { absent, hasPlugin } from './bridge'
import { opensOnce } from './opensOnce'

interface ListPickerOptions<Value> {
  title: string
  items: readonly { text: string; value: Value }[]
  cancelLabel: string
}

interface ListPickerPort {
  /** Where it is not, callers show an in-app sheet. */
  isAvailable: boolean
  /** The value of the tapped entry; null when the member cancelled. */
  pick<Value>(options: ListPickerOptions<Value>): Promise<Value | null>
}

async function show<Value>({ title, items, cancelLabel }: ListPickerOptions<Value>): Promise<Value | null> {
  const { ActionSheet, ActionSheetButtonStyle } = await import('@capacitor/action-sheet')
  const { index } = await ActionSheet.showActions({
    title,
    options: [
      ...items.map(({ text }) => ({ title: text })),
      { title: cancelLabel, style: ActionSheetButtonStyle.Cancel },
    ],
  })
  // The cancel button comes after the items, so its index is `items.length` and finds nothing
  // here: with three items, cancel answers 3 and the result is null.
  const chosen = items[index]
  return chosen ? chosen.value : null
}

const phone: ListPickerPort = { isAvailable: true, pick: opensOnce(show, null) }

const browser: ListPickerPort = { isAvailable: false, pick: () => absent('list picker') }

const adapter = hasPlugin('ActionSheet') ? phone : browser

export const listPicker: ListPickerPort = {
  isAvailable: adapter.isAvailable,
  pick: (options) => appLock.ask(() => adapter.pick(options), null),
}
