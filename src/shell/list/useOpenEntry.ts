import { appHistory } from '@/core/navigation/appHistory'
import { rootBus } from '@/lib/rootBus'
import { isRecord } from '@/lib/wire'
import { applyPatch, without } from './filters/filters'
import type { CloseReason, ListConfig } from './listConfig'
import type { ListPlace } from './listPlace'
import type { PageAnswer, usePagedList } from './paging/usePagedList'

/** Opens and closes a list's entries, and carries what happens to an open one back into the list. */
export function useOpenEntry<Item extends object, Answer extends PageAnswer>(
  config: ListConfig<Item, Answer>,
  { address, ids, itemKeys, selected, listStyle }: ListPlace,
  paged: ReturnType<typeof usePagedList<Item, Answer>>,
) {
  const leaveEntry = () => address.write(without(address.latest(), itemKeys))

  function rememberPosition(item: Item): Promise<boolean> {
    const lastEntry = ids.anchorOf(item)
    return address.write(applyPatch(address.latest(), { listPos: paged.listPosOf(lastEntry), lastEntry }))
  }

  /** Shows the entry in place. */
  async function filterItem(item: Item): Promise<void> {
    if (!(await rememberPosition(item))) return
    await address.write(applyPatch(address.latest(), ids.extractId(item)), { asStep: true })
  }

  /** Opens the entry so that a step back returns to it. */
  async function showItem(item: Item): Promise<void> {
    if (!config.open || listStyle.value === 'split') await filterItem(item)
    else if (await rememberPosition(item)) await config.open(item)
  }

  async function closeDetails(reason: CloseReason = 'close'): Promise<void> {
    if (!selected.value || config.beforeCloseDetails?.(reason) === false) return
    if (reason === 'titleClick' && appHistory.get(-2)?.startsWith('/search')) await appHistory.goBack()
    else await leaveEntry()
  }

  rootBus.on('itemUpdated', (update) => {
    const entry = ids.sameId(update, selected.value) && paged.find(ids.anchorOf(update))
    if (entry && isRecord(update)) paged.replace(ids.anchorOf(entry), { ...entry, ...update })
  })
  rootBus.on('itemRemoved', (item) => {
    if (!ids.hasId(item)) return
    paged.remove(ids.anchorOf(item))
    if (ids.sameId(item, selected.value)) void leaveEntry()
  })

  return { showItem, filterItem, closeDetails }
}
