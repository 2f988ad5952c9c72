import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { user } from '@/core/session/user'
import { isRecord, toNumber, toWords, type WireNumber, type WireWords } from '@/lib/wire'

interface RoleEntryRecord {
  userID?: WireNumber
  objID?: WireNumber
  recipientID?: WireNumber
  roles?: WireWords
  recipientRoles?: WireWords
}

/** Role words by member ID, or entries that name their member themselves. */
export type RoleEntries = Readonly<Record<string, WireWords | RoleEntryRecord>> | readonly RoleEntryRecord[]

export interface IgnoreState {
  ignorers: number[]
  /** What the member is to the item. */
  ownRole?: { roles: string[] }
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

const isRecordOfMember = (entry: WireWords | RoleEntryRecord): entry is RoleEntryRecord =>
  isRecord(entry) && ['userID', 'objID', 'recipientID'].some((name) => name in entry)

function init(entries: RoleEntries = []): IgnoreState {
  const ownID = user.get().ID
  const ignorers: number[] = []
  let ownRole: IgnoreState['ownRole']
  for (const [key, entry] of Object.entries<WireWords | RoleEntryRecord>(entries)) {
    if (!entry) continue
    if (!isRecordOfMember(entry)) {
      if (toWords(entry).includes('IGNORER')) ignorers.push(toNumber(key))
      continue
    }
    const memberID = toNumber(entry.userID ?? entry.objID ?? entry.recipientID)
    const roles = toWords(entry.roles ?? entry.recipientRoles)
    if (memberID === ownID) ownRole = { roles }
    if (roles.includes('ignorer')) ignorers.push(memberID)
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
