import { storedGroup, storedMember } from '@/shell/recipients/recipientSet'
import { isGroupRecord, type Recipient } from '@/common/pickers/recipients/recipientRef'
import type { Cluster, TickedTools, ZubName } from './clustersApi'

export interface ClusterForm {
  ID?: number
  name: string
  zubs: ZubName[]
  recipients: Recipient[]
  /** The ticked tools of each recipient, also of those that have been taken out since. */
  ticks: Record<string, string[]>
}

export const tickKey = (recipient: Recipient): string =>
  `${isGroupRecord(recipient) ? 'group' : 'user'} ${recipient.ID}`

const keyed = (kind: 'user' | 'group', map: TickedTools) =>
  Object.entries(map).map(([ID, tools]) => [`${kind} ${ID}`, tools] as const)

/** Whoever this phone does not know stays in the cluster too. */
export function toClusterForm(cluster?: Cluster): ClusterForm {
  if (!cluster) return { name: '', zubs: [], recipients: [], ticks: {} }
  return {
    ID: cluster.ID,
    name: cluster.name,
    zubs: cluster.zubs,
    recipients: [
      ...Object.keys(cluster.users).map((ID) => storedMember(Number(ID))),
      ...Object.keys(cluster.groups).map((ID) => storedGroup(Number(ID))),
    ],
    ticks: Object.fromEntries([...keyed('user', cluster.users), ...keyed('group', cluster.groups)]),
  }
}

export function clusterPayload({ ID, name, zubs: picked, recipients, ticks }: ClusterForm) {
  const ticksOf = (list: Recipient[]): TickedTools =>
    Object.fromEntries(list.map((recipient) => [recipient.ID, ticks[tickKey(recipient)] ?? []]))
  // Nobody was ever chosen for a new cluster without recipients.
  const isUntouched = !recipients.length && !Object.keys(ticks).length
  return {
    ...(ID && { areaID: ID }),
    name: name.trim(),
    zubs: picked.map((zub) => zub.ID),
    ...(!isUntouched && {
      users: ticksOf(recipients.filter((recipient) => !isGroupRecord(recipient))),
      groups: ticksOf(recipients.filter(isGroupRecord)),
    }),
  }
}
