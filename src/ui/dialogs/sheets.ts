import { t } from '@/i18n/lang'
import type { Choice } from '../fields/choice'
import ActionSheet from './ActionSheet.vue'
import ChoiceSheet from './ChoiceSheet.vue'
import { unlessDismissed } from './DialogDismissed'
import { dialogs, type DialogHandle, type DialogOptions } from './dialogs'
import type { MenuAction } from './menuAction'

/** Offers actions in a sheet and runs the one that is tapped. Settles when that has, or on dismissal. */
export async function openMenu(
  actions: readonly MenuAction[],
  { title = t('Options', 'mobileApp'), subtitle }: { title?: string; subtitle?: string } = {},
): Promise<void> {
  const sheet: DialogHandle<MenuAction> = dialogs.open(ActionSheet, { title, subtitle, actions })
  const action = await unlessDismissed(sheet)
  await action?.run()
}

/** Lets the member pick one option in a sheet. Undefined when they pick none. */
export async function chooseOne<Value>(
  config: { title: string; subtitle?: string; options: readonly Choice<Value>[]; selected?: Value },
  dialogOptions?: DialogOptions,
): Promise<Value | undefined> {
  const chosen = await unlessDismissed(dialogs.open(ChoiceSheet, config, dialogOptions))
  return config.options.find((option) => option === chosen)?.value
}
