import { cachedRead } from '@/core/http/ajax'
import { t } from '@/i18n/lang'
import { getTodayPlusDays } from '@/lib/dates/calendar'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { isRecord, toNumber } from '@/lib/wire'
import type { Filters } from '@/shell/list/filters/filters'
import { dayText } from '../period/period'
import { PROPERTIES_PLACE } from '../places'
import { getDaySums } from '../table/daySums'
import type { ZubSet } from '../table/useStatisticTable'
import { clustersApi, type Cluster, type ZubName } from './clustersApi'

/** What a statistic can be of: all properties, a cluster, or a single zub. */
export interface AnalyticsArea extends ZubSet {
  kind: 'all' | 'cluster' | 'zub'
  /** How the address names it; "" for all properties. */
  key: string
  /** The name, with how many properties or rooms it has. */
  label: string
}

export interface Properties {
  /** The current zub and those connected to it, by name. */
  zubs: ZubName[]
  clusters: Cluster[]
}

/** How many rooms each had yesterday. */
export async function roomCounts(zubIDs: readonly number[]): Promise<Record<number, number>> {
  const yesterday = dayText(getTodayPlusDays(-1))
  const sums = await getDaySums(zubIDs, ['numTotalRooms'], { start: yesterday, end: yesterday })
  return Object.fromEntries(
    Object.entries(sums).map(([ID, keys]) => [ID, isRecord(keys) ? toNumber(keys.numTotalRooms) : 0]),
  )
}

const allProperties = (zubs: readonly ZubName[]): AnalyticsArea => {
  const name = t('All properties', 'statistic')
  return { kind: 'all', key: '', name, label: name, zubIDs: zubs.map(({ ID }) => ID) }
}

function ofCluster(cluster: Cluster): AnalyticsArea {
  const { ID, name, zubs } = cluster
  const count =
    zubs.length > 1 ? ` (${t('%hotelCount properties', 'statistics', { '%hotelCount': zubs.length })})` : ''
  return {
    kind: 'cluster',
    key: String(ID),
    name,
    label: name + count,
    zubIDs: zubs.map((zub) => zub.ID),
    cluster,
  }
}

function ofZub({ ID, name }: ZubName, rooms = 0): AnalyticsArea {
  const count = rooms > 1 ? ` (${t('%roomCount rooms', 'statistics', { '%roomCount': rooms })})` : ''
  return { kind: 'zub', key: String(ID), name, label: name + count, zubIDs: [ID] }
}

/** Every figure has to wait for these, so the phone keeps them. */
export function readProperties({ ID, name }: ZubName): UpdatingPromise<Properties> {
  return cachedRead({ name: PROPERTIES_PLACE, of: String(ID) }, async () => {
    const [connected, clusters] = await Promise.all([clustersApi.connectedZubs(), clustersApi.list()])
    const zubs = [{ ID, name }, ...connected.filter((zub) => zub.ID !== ID)]
    return { zubs: zubs.sort((a, b) => a.name.localeCompare(b.name)), clusters }
  })
}

/** All properties first, then the clusters, then the single zubs. Without its room count, a zub has its name alone. */
export const areasOf = (
  { zubs, clusters }: Properties,
  rooms: Readonly<Record<number, number>> = {},
): AnalyticsArea[] => [
  allProperties(zubs),
  ...clusters.map(ofCluster),
  ...zubs.map((zub) => ofZub(zub, rooms[zub.ID])),
]

/** A cluster and a zub may share a number, so a cluster is marked as one. */
export const areaPatch = (parameter: string, { key, kind }: Pick<AnalyticsArea, 'key' | 'kind'>) => ({
  [parameter]: key,
  [`${parameter}Kind`]: kind === 'cluster' ? kind : undefined,
})

/** The view "area" is of clusters alone. */
export const isOffered = ({ kind }: AnalyticsArea, { view }: Filters): boolean =>
  kind !== 'zub' || view !== 'area'

/**
 * The area that the address names. A number that is not marked as a cluster's means the zub with that ID, if there is
 * one. What is unknown, or not offered, means all properties.
 */
export function findArea(
  areas: readonly AnalyticsArea[],
  filters: Filters,
  parameter: string,
): AnalyticsArea | undefined {
  const matches = areas.filter(({ key }) => key === (filters[parameter] ?? ''))
  const found = matches.find(({ kind }) => kind === filters[`${parameter}Kind`]) ?? matches.at(-1)
  return found && isOffered(found, filters) ? found : areas[0]
}
