import { errorHandler } from '@/core/errors/errorHandler'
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

type OpenList = (filters: Record<string, string | number | undefined>) => void

/**
 * Opens the family's list with exactly the entries that a chart has counted. Undefined where no list has them, as for a zub
 * that the member is not in: the chart's figures then lead nowhere, and can't be tapped. Reactive.
 */
export function listOpener(inputs: StatisticInputs): OpenList | undefined {
  const { listPath } = familyOf(inputs) ?? {}
  const zubID = zubOf(inputs)
  if (!listPath || !zubs.get()[zubID]) return undefined

  return (filters) => {
    // The list of repair orders leaves out what is parked unless it is told otherwise, and a chart counts that too.
    const parking = listPath === '/repair' && { parkingState: 'normal' }
    const place = zubs.size() > 1 && { zubID }
    const query = Object.entries({ ...filters, ...parking, ...place }).filter(([, value]) => value)
    openFromHere({ path: listPath, query: Object.fromEntries(query) }).catch(errorHandler.errorMessage)
  }
}
