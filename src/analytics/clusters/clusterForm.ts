import { isGroupRecord, type Recipient } from '@/common/pickers/recipients/recipientRef'
import type { Cluster, ZubName } from './clustersApi'

export interface ClusterForm {
  ID?: number
  name: string
  /** By their IDs, in the order of those. */
  zubs: number[]
  /** The ticked tools of each recipient, by `tickKey`. */
  ticks: Record<string, string[]>
}

export const tickKey = (recipient: Recipient): string =>
  `${isGroupRecord(recipient) ? 'group' : 'user'} ${recipient.ID}`

const KINDS = ['user', 'group'] as const

export const sortedIDs = (zubs: readonly ZubName[]) => zubs.map(({ ID }) => ID).sort((a, b) => a - b)

/** Whoever this phone does not know stays in the cluster too. */
export function toClusterForm(cluster?: Cluster): ClusterForm {
  if (!cluster) return { name: '', zubs: [], ticks: {} }
  const { ID, name, zubs, users, groups } = cluster
  const ticks = [users, groups].flatMap((map, index) =>
    Object.entries(map).map(([recipientID, tools]) => [`${KINDS[index]} ${recipientID}`, tools] as const),
  )
  return { ID, name, zubs: sortedIDs(zubs), ticks: Object.fromEntries(ticks) }
}

/** The IDs of the recipients of one kind, with what belongs to each. */
export const ticksOf = ({ ticks }: ClusterForm, kind: (typeof KINDS)[number]) =>
  Object.entries(ticks).flatMap(([key, tools]) => {
    const [name, ID = ''] = key.split(' ')
    return name === kind ? [[ID, tools] as const] : []
  })

export function clusterPayload(form: ClusterForm) {
  const { ID, name, zubs, ticks } = form
  return {
    ...(ID && { areaID: ID }),
    name: name.trim(),
    zubs,
    ...((ID || Object.keys(ticks).length > 0) && {
      users: Object.fromEntries(ticksOf(form, 'user')),
      groups: Object.fromEntries(ticksOf(form, 'group')),
    }),
  }
}
