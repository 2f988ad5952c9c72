import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureSuccess } from '@/core/http/answers'
import {
  isRecord,
  readEach,
  toFlag,
  toList,
  toNumber,
  type WireFlag,
  type WireList,
  type WireNumber,
} from '@/lib/wire'

export interface ZubName {
  ID: number
  name: string
}

/** The ticked tools by member or group ID. */
export type TickedTools = Record<string, string[]>

/** Some zubs whose figures belong together, with the members and groups whom they concern. */
export interface Cluster {
  ID: number
  name: string
  zubs: ZubName[]
  users: TickedTools
  groups: TickedTools
}

interface WireZubName {
  ID: WireNumber
  name?: string | null
  isMember?: WireFlag
}

interface WireCluster {
  ID: WireNumber
  name?: string | null
  zubs?: WireList<WireZubName>
  /** An empty map is written as `[]`. */
  users?: unknown
  groups?: unknown
}

const toZubName = ({ ID, name }: WireZubName): ZubName => ({ ID: toNumber(ID), name: name ?? '' })

/** A list with a gap is written as a map. */
const isCollection = (value: unknown): value is WireList<unknown> => typeof value === 'object'

const toTicks = (map: unknown): TickedTools =>
  isRecord(map)
    ? Object.fromEntries(
        Object.entries(map).map(([ID, tools]) => [ID, isCollection(tools) ? toList(tools).map(String) : []]),
      )
    : {}

export const clustersApi = {
  /** The zubs connected to the current one. */
  async connectedZubs(): Promise<ZubName[]> {
    const answer = await ajax<{ members?: WireList<WireZubName> }>('admin/hotelConnect/getMembers').get()
    const { members } = ensureHolds(answer, 'members')
    return readEach(members, (member) => ({ ...toZubName(member), isMember: toFlag(member.isMember) }))
      .filter(({ isMember }) => isMember)
      .map(({ ID, name }) => ({ ID, name }))
  },

  async list(): Promise<Cluster[]> {
    const answer = await ajax<{ areas?: WireList<WireCluster> }>('analytics/areas.json').get()
    return readEach(ensureHolds(answer, 'areas').areas, ({ ID, name, zubs, users, groups }) => ({
      ID: toNumber(ID),
      name: name ?? '',
      zubs: readEach(zubs, toZubName),
      users: toTicks(users),
      groups: toTicks(groups),
    }))
  },

  /** Adds a cluster, or changes the one with the `areaID`. */
  save: (cluster: {
    areaID?: number
    name: string
    zubs: number[]
    users?: TickedTools
    groups?: TickedTools
  }) => ajax('analytics/areaSave').post(cluster).then(ensureSuccess),

  remove: (areaID: number) => ajax('analytics/areaDelete').post({ areaID }).then(ensureSuccess),
}
