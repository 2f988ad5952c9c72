import { appHistory } from '@/core/navigation/appHistory'
import type { IntentRecord } from '@/shell/intents/quivoraIntent'
import type { ItemRef } from '@/shell/items/itemRef'
import { openActivity } from '@/shell/items/openActivity'

interface Surroundings {
  isNew: boolean
  intent?: IntentRecord
  /** Where the member goes if the server has not named the item. */
  listPath: () => string
}

/** Opens the saved item in the form's place, and after an edit also in that of the item as it was. */
export function openSaved(
  item: ItemRef | undefined,
  { isNew, intent, listPath }: Surroundings,
): Promise<void> {
  const leaving = isNew ? 1 : 2
  if (intent?.infos.preventOpening)
    return appHistory.leaveTo(appHistory.get(-1 - leaving) ?? '/home', leaving)
  return item
    ? openActivity(item, { keepListPosition: true, leaving })
    : appHistory.leaveTo(listPath(), leaving)
}
