import { userService } from '@/core/members/userService'
import { zubs } from '@/core/zubs/zubs'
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

/** A member who can no longer be loaded is left out of the form, and so of the cluster when it is saved. */
export async function toClusterForm(cluster?: Cluster): Promise<ClusterForm> {
  if (!cluster) return { name: '', zubs: [], recipients: [], ticks: {} }
  const members = await Promise.all(
    Object.keys(cluster.users).map((ID) => userService.getUser(Number(ID)).catch(() => undefined)),
  )
  const groups = Object.keys(cluster.groups).map((ID) => zubs.getGroup(Number(ID)))
  return {
    ID: cluster.ID,
    name: cluster.name,
    zubs: cluster.zubs,
    recipients: [...members, ...groups].filter((recipient) => recipient !== undefined),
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
