import { effectScope } from 'vue'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { unlessRefused } from '@/core/http/refusals'
import { t } from '@/i18n/lang'
import { appLock } from '@/lib/appLock'
import { untilAnswered } from '@/lib/useRetries'
import { within } from '@/lib/within'
import type { WireNumber } from '@/lib/wire'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { toast } from '@/ui/toast/toast'
import ItemOnItsWay from './ItemOnItsWay.vue'
import type { ItemRef } from './itemRef'
import { openActivity } from './openActivity'

/** The server may refuse to name an item, or know of none. */
interface Found {
  answer?: { item?: ItemRef | null }
}

/** After this long, whoever has tapped is told that something happens. */
const QUICK_MS = 1000

let shown: DialogHandle<Found> | undefined

function showWait(search: Promise<Found>): Promise<Found | undefined> {
  shown?.dismiss()
  const sheet: DialogHandle<Found> = dialogs.open(ItemOnItsWay, {}, { outlivesScreen: true })
  shown = sheet
  void search.then((found) => sheet.close(found))
  return unlessDismissed(sheet)
}

/**
 * Opens the item behind an action of a push or a deep link, which are good for one tap. So the server is asked until it
 * answers, also once the network is back, unless the member goes on without it.
 */
export async function openAction(actionID: WireNumber, safe = false): Promise<void> {
  await appLock.gone()
  const ask = () => ajax<Found['answer']>('fwd.json').post({ actionID, safe }).then(ensureNotRefused)
  const scope = effectScope(true)
  const search = new Promise<Found>((resolve) => {
    const find = async () => ({ answer: await unlessRefused(ask()) })
    scope.run(() => void untilAnswered(find).then(resolve))
  })
  const found = (await within(QUICK_MS, search)) ?? (await showWait(search))
  scope.stop()
  if (!found) return

  await appLock.gone()
  if (!found.answer) toast.error(t('Something went wrong. Please try again.', 'mobileApp'))
  else if (found.answer.item) await openActivity(found.answer.item)
}
