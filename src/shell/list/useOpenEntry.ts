/*
 * Keeps the open entry of a list in the address. Opening first writes the entry's anchor and list
 * position there, then either adds the entry's ID in a second write or hands over to
 * `config.open`. Closing strips the item keys again or steps back in history, and the removal of
 * the selected entry closes it too.
 */
import { appHistory } from '@/core/navigation/appHistory'
import { rootBus } from '@/lib/rootBus'
import type { WireNumber } from '@/lib/wire'
import { applyPatch, without } from './filters/filters'
import type { CloseReason, ListConfig } from './listConfig'
import type { ListPlace } from './listPlace'
import type { PageAnswer } from './paging/pages'

/** Opens and closes a list's entries. */
export function useOpenEntry<Item extends object, Answer extends PageAnswer>(
  config: ListConfig<Item, Answer>,
  { address, ids, itemKeys, selected, listStyle }: ListPlace,
  listPosOf: (anchor: string) => WireNumber | undefined,
) {
  const leaveEntry = () => address.write(without(address.latest(), itemKeys))

  function rememberPosition(item: Item): Promise<boolean> {
    const lastEntry = ids.anchorOf(item)
    return address.write(applyPatch(address.latest(), { listPos: listPosOf(lastEntry), lastEntry }))
  }

  /** Shows the entry in place. */
  async function filterItem(item: Item): Promise<void> {
    // The first write must succeed before the entry opens: a false result ends the method with
    // nothing opened.
    if (!(await rememberPosition(item))) return
    await address.write(applyPatch(address.latest(), ids.extractId(item)), { asStep: true })
  }

  /** Opens the entry so that a step back returns to it. */
  async function showItem(item: Item): Promise<void> {
    if (!config.open || listStyle.value === 'split') await filterItem(item)
    else if (await rememberPosition(item)) await config.open(item)
  }

  async function closeDetails(reason: CloseReason = 'close'): Promise<void> {
    // Only an explicit false from the hook keeps the entry open; undefined, or no hook, lets it
    // close.
    if (!selected.value || config.beforeCloseDetails?.(reason) === false) return
    if (reason === 'titleClick' && appHistory.get(-2)?.startsWith('/search')) await appHistory.goBack()
    else await leaveEntry()
  }

  rootBus.on('itemRemoved', (item) => {
    if (ids.hasId(item) && ids.sameId(item, selected.value)) void leaveEntry()
  })

  return { showItem, filterItem, closeDetails }
}
