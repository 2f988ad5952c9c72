import { t } from '@/i18n/lang'
import { listPicker } from '@/platform/listPicker'
import { chooseOne } from '@/ui/dialogs/sheets'
import type { Choice } from '@/ui/fields/choice'

let isShowing = false

/** The phone's own list where it has one, else a sheet. Nothing when it is cancelled, or one is showing already. */
export async function pickOne<Value>(title: string, options: Choice<Value>[], selected?: Value) {
  if (isShowing) return undefined
  isShowing = true
  try {
    if (!listPicker.isAvailable) return await chooseOne({ title, options, selected })
    const items = options.map(({ label, value }) => ({ text: label, value }))
    return (await listPicker.pick({ title, items, cancelLabel: t('Cancel', 'checklist') })) ?? undefined
  } finally {
    isShowing = false
  }
}
