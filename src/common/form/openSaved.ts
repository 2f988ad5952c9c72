import { appHistory } from '@/core/navigation/appHistory'
import type { IntentRecord } from '@/shell/intents/quivoraIntent'
import type { ItemRef } from '@/shell/items/itemRef'
import { openActivity } from '@/shell/items/openActivity'

/** Opens the saved item in the form's place, and after an edit also in that of the item as it was. */
export function openSaved(
  item: ItemRef,
  { isNew, intent }: { isNew: boolean; intent?: IntentRecord },
): Promise<void> {
  const leaving = isNew ? 1 : 2
  return intent?.infos.preventOpening
    ? appHistory.leaveTo(appHistory.get(-1 - leaving) ?? '/home', leaving)
    : openActivity(item, { keepListPosition: true, leaving })
}
