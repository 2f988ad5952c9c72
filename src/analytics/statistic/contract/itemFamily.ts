import { roomLocations } from '@/core/reference/roomLocations'
import { openFromHere } from '@/core/navigation/wayBack'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { path } from '@/lib/path'
import type { StatisticInputs } from './statisticInputs'

/** The repair orders, the guest requests, or the items of one task tool. */
export interface ItemFamily {
  /** The item type that the statistic endpoints take. */
  type: string
  /** The route of its list. */
  listPath: string
  /** What one of its items is called. */
  name: string
  tool?: TmToolRecord
}

export const zubOf = ({ zubId }: StatisticInputs): number => zubId || (zubGlobals.zub?.ID ?? 0)

/** Undefined for a tool that the zub does not have. Reactive. */
export function familyOf(inputs: StatisticInputs): ItemFamily | undefined {
  const { tmType = '' } = inputs
  const type = tmType.toUpperCase()
  if (type === 'REPAIR') return { type, listPath: '/repair', name: t('Repair', 'statistic') }
  if (type === 'GUEST') return { type, listPath: '/guest', name: t('Guest request', 'statistic') }
  const tool = zubs.getTmToolByKey(tmType, zubOf(inputs))
  return (
    tool && {
      type: tool.v2_tasks_type,
      listPath: path`/tmTool/${tool.key}`,
      name: tKey(tool.name, 'tmTool'),
      tool,
    }
  )
}

/** The root of the zub's locations, by which a list keeps to that zub. */
async function rootLocationOf(zubID: number): Promise<number | undefined> {
  // Without the locations the list still opens, for all zubs.
  await roomLocations.load().catch(() => undefined)
  return roomLocations.get(zubID)?.ID
}

/**
 * Opens the family's list with exactly the entries that a chart has counted. With `zubID` it keeps to that zub; a
 * location or a category does so by itself.
 */
export async function openList(
  { listPath }: ItemFamily,
  filters: Record<string, string | number | undefined>,
  zubID?: number,
): Promise<void> {
  // The list of repair orders leaves out what is parked unless it is told otherwise, and a chart counts that too.
  const parking = listPath === '/repair' && { parkingState: 'normal' }
  const query = Object.entries({
    ...filters,
    ...parking,
    ...(zubID && { locationID: await rootLocationOf(zubID) }),
  }).filter(([, value]) => value)
  await openFromHere({ path: listPath, query: Object.fromEntries(query) })
}
