import { t } from '@/i18n/lang'
import { listPicker } from '@/platform/listPicker'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { openMenu } from '@/ui/dialogs/sheets'

/** Offers actions in the phone's own list where there is one, else in a sheet, and runs the one that is tapped. */
export async function openOptions(title: string, actions: readonly MenuAction[]): Promise<void> {
  if (!listPicker.isAvailable) return openMenu(actions, { title })
  const items = actions.map((action) => ({ text: action.label, value: action }))
  const chosen = await listPicker.pick({ title, items, cancelLabel: t('Cancel', 'mobileApp') })
  await chosen?.run()
}
