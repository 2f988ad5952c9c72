import { shallowReactive } from 'vue'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { updateUser } from '@/core/session/currentMember'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { readEach } from '@/lib/wire'
import { createBatchLoader } from './batchLoader'
import { type Membership, toUser, type UserRecord, type WireUser } from './records'

/** A member with what their zub says about them, if one of the held zubs lists them. */
export type Member = UserRecord & Partial<Membership>

/** The last record loaded of each member. It outlasts the zub map, which falls back to placeholders. */
const loaded = shallowReactive(new Map<number, UserRecord>())
const notInBackend = new Set<number>()

const load = createBatchLoader(async (userIDs) => {
  const answer = await ajax<{ users?: WireUser[] }>('user/multiple.json').post({ userIDs })
  const records = readEach(ensureHolds(answer, 'users').users, toUser)
  for (const record of records) {
    loaded.set(record.ID, record)
    updateUser(record)
  }
  return new Map(records.map((record) => [record.ID, record]))
})

function unloadable(userID: number, reason: string, cause?: unknown): Error {
  return new Error(`Unable to load user with ID: ${userID}. Error:${JSON.stringify(reason)}`, { cause })
}

async function getUser(userID: number, zubID?: number | null): Promise<Member> {
  const entry = zubs.getUser(userID, zubID)
  const atHand = entry ?? loaded.get(userID)
  if (atHand && !atHand.isDummy) return atHand
  if (!entry && notInBackend.has(userID)) throw unloadable(userID, 'User not found')

  const record = await load(userID).catch((cause: unknown) => {
    throw unloadable(userID, 'Request failed', cause)
  })
  if (!record) {
    notInBackend.add(userID)
    throw unloadable(userID, 'User not found in backend')
  }
  if (!entry) void zubs.injectNewUserToCache(record, zubID)
  return zubs.getUser(userID, zubID) ?? record
}

const findUser = (userID: number, zubID?: number | null) => getUser(userID, zubID).catch(() => undefined)

/** The path of a member's picture, or of the default one. */
export function imagePathOf(member: UserRecord | undefined): string {
  if (member?.image) return `${member.image}&v=${member.lastChange ?? ''}`
  return member?.gender === 'female' ? 'images/user/female.png' : 'images/user/male.png'
}

/** Turns member IDs into records. Look-ups made at about the same time share a request. */
export const userService = {
  /** Rejects when the member cannot be loaded. The other operations fall back to a default instead. */
  getUser,

  /** What is known of the member without a request; reactive. */
  peekUser(userID: number, zubID?: number | null): Member | undefined {
    const entry = zubs.getUser(userID, zubID)
    if (entry && !entry.isDummy) return entry
    const record = loaded.get(userID)
    return record && { ...entry, ...record, isDummy: false }
  },

  async getUserName(userID: number, zubID?: number | null): Promise<string> {
    return (await findUser(userID, zubID))?.name ?? t('Unknown user', 'user')
  },

  async getUserPosition(userID: number, zubID?: number | null): Promise<string> {
    return (await findUser(userID, zubID))?.position?.replace(/['"]+/g, "'") ?? ''
  },
}
