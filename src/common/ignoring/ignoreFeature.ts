import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { user } from '@/core/session/user'
import { toNumber, type WireNumber } from '@/lib/wire'

type Roles = string | readonly string[]

interface RoleEntryRecord {
  userID?: WireNumber
  objID?: WireNumber
  recipientID?: WireNumber
  roles?: Roles
  recipientRoles?: Roles
}

/** Role words by member ID, or entries that name their member themselves. */
export type RoleEntries = Readonly<Record<string, Roles | RoleEntryRecord>> | readonly RoleEntryRecord[]

export interface IgnoreState {
  ignorers: number[]
  ownRole?: RoleEntryRecord
  isIgnorer: boolean
}

type IgnoredItem = Partial<Record<'ID' | 'taskID' | 'dayID', WireNumber>>

const BASES = new Map([
  ['calendarEntry', 'calendar2'],
  ['handover', 'handover'],
  ['news', 'news'],
  ['idea', 'ideas'],
  ['article', 'article'],
  ['moment', 'moments'],
])

/** Walks, inspections and the entries of tools are tasks, too. */
const baseUrl = (itemType: string, { taskID }: IgnoredItem) =>
  BASES.get(itemType) ?? (taskID ? 'tasks2' : undefined)
const getID = ({ ID, taskID, dayID }: IgnoredItem) => (taskID ? { taskID, dayID } : { id: ID })

const isWords = (entry: Roles | RoleEntryRecord): entry is Roles =>
  typeof entry === 'string' || Array.isArray(entry)

function init(entries: RoleEntries = []): IgnoreState {
  const ownID = user.get().ID
  const ignorers: number[] = []
  let ownRole: RoleEntryRecord | undefined
  for (const [key, entry] of Object.entries<Roles | RoleEntryRecord | null>(entries)) {
    if (!entry) continue
    if (isWords(entry)) {
      if (entry.includes('IGNORER')) ignorers.push(toNumber(key))
      continue
    }
    const memberID = toNumber(entry.userID ?? entry.objID ?? entry.recipientID)
    const roles = entry.roles ?? entry.recipientRoles
    if (memberID === ownID) ownRole = { ...entry, roles }
    if (roles?.includes('ignorer')) ignorers.push(memberID)
  }
  return { ignorers, ownRole, isIgnorer: ignorers.includes(ownID) }
}

let isUnderWay = false

async function change(state: IgnoreState, itemType: string, item: IgnoredItem, isIgnorer: boolean) {
  const base = baseUrl(itemType, item)
  if (!base) throw new Error(`Items of the type "${itemType}" cannot be ignored`)
  if (isUnderWay) return false
  isUnderWay = true
  await ajax(`${base}/${isIgnorer ? 'ignore' : 'unignore'}`)
    .post(getID(item))
    .then(ensureSuccess)
    .finally(() => (isUnderWay = false))

  const ownID = user.get().ID
  const others = state.ignorers.filter((ID) => ID !== ownID)
  Object.assign(state, { isIgnorer, ignorers: isIgnorer ? [...others, ownID] : others })
  return true
}

/**
 * Lets a member stop and resume the notifications of one item. `init` reads the state from the item's roles; the
 * two changes write into it once the server has agreed. They give false while another one is under way.
 */
export const ignoreFeature = {
  init,
  ignore: (state: IgnoreState, itemType: string, item: IgnoredItem) => change(state, itemType, item, true),
  unignore: (state: IgnoreState, itemType: string, item: IgnoredItem) => change(state, itemType, item, false),
}
