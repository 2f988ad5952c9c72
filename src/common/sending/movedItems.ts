import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { unlessRefused } from '@/core/http/refusals'
import { user } from '@/core/session/user'
import { readEach, toList, type WireList, type WireNumber } from '@/lib/wire'
import { getItemURL } from '@/shell/items/itemUrl'
import { isUser } from '@/shell/members/memberFacts'
import type { WireActivity } from '@/shell/notifications/notificationRecord'

/** Whether somebody else has changed the item, and so may have moved it. */
export const isChanged = ({ updateHistory }: { updateHistory?: WireList<{ userID: WireNumber }> }): boolean =>
  toList(updateHistory).some(({ userID }) => !isUser(userID))

interface MovedOptions<Item> {
  /** Of the detail of such items, such as "/tasks/detail". */
  route: string
  /** Those up to it are left out. Without it, there are none. */
  newestID?: number
  /** Those that are known already. */
  besides: readonly number[]
  read: (ID: number) => Promise<Item>
}

/** Reads the items that the member has dealt with lately, wherever others have moved them. Their own activities name these. */
export async function readMoved<Item>({
  route,
  newestID,
  besides,
  read,
}: MovedOptions<Item>): Promise<Item[]> {
  if (newestID === undefined || newestID === Infinity) return []
  const request = ajax<{ activities?: WireList<WireActivity> }>('activities.json')
  const answer = await unlessRefused(request.post({ userID: user.get().ID }).then(ensureNotRefused))
  const addresses = readEach(answer?.activities, getItemURL)
  const IDs = addresses
    .filter((address) => address.startsWith(`${route}/`))
    .map((address) => Number(address.slice(route.length + 1).split('/')[0]))
  const moved = [...new Set(IDs)].filter((ID) => ID > newestID && !besides.includes(ID))
  const items = await Promise.all(moved.map((ID) => unlessRefused(read(ID))))
  return items.filter((item) => item !== undefined)
}
