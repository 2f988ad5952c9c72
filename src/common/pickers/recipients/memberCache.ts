import { shallowRef } from 'vue'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { toUser, type UserRecord, type WireUser } from '@/core/members/records'
import { imagePathOf } from '@/core/members/userService'
import { detached } from '@/lib/detached'
import { toList, type WireList } from '@/lib/wire'

export interface MemberPage {
  success?: boolean
  users?: WireList<WireUser>
  /** The path of the next page. */
  next?: string | null
}

type Members = ReadonlyMap<number, UserRecord>

const ALL_ZUBS = 0

const members = shallowRef<Members>(new Map())
const loads = new Map<number, Promise<Members>>()

/** The stored page if there is one. A screen that closes meanwhile does not end the read for the others. */
function readPage(path: string): Promise<MemberPage> {
  return new Promise((resolve, reject) => {
    detached(() => void ajax<MemberPage>(path).getc().then(resolve, reject))
  })
}

async function load(zubID: number): Promise<Members> {
  const records: UserRecord[] = []
  let path: MemberPage['next'] = `user.json?slimVersion=true&limit=5000&offset=0${zubID ? `&zubIds[]=${zubID}` : ''}`
  while (path) {
    const page: MemberPage = await readPage(path)
    ensureHolds(page, 'users')
    records.push(...toList(page.users).map(toUser))
    path = page.next
  }
  members.value = new Map([...members.value, ...records.map((record) => [record.ID, record] as const)])
  return members.value
}

/** Loads the names and pictures of one zub's members, or of everybody. A failed load is tried anew next time. */
export function initUsers(zubIDs: readonly number[] = []): Promise<Members> {
  const key = zubIDs.length === 1 ? (zubIDs[0] ?? ALL_ZUBS) : ALL_ZUBS
  const started = loads.get(ALL_ZUBS) ?? loads.get(key)
  if (started) return started
  const loading = load(key)
  loads.set(key, loading)
  loading.catch(() => loads.get(key) === loading && loads.delete(key))
  return loading
}

/** The names at hand stay until new ones arrive, so that an open picker does not go blank. */
export function forgetMemberLoads(): void {
  loads.clear()
}

export const getCachedUser = (userID: number): UserRecord | undefined => members.value.get(userID)
export const getCachedUserName = (userID: number): string => getCachedUser(userID)?.name ?? ''
export const getCachedUserPosition = (userID: number): string => getCachedUser(userID)?.position ?? ''

/** The path of the member's own picture. Without one, avatars show initials. */
export function getCachedUserImage(userID: number): string | undefined {
  const member = getCachedUser(userID)
  return member?.image ? imagePathOf(member) : undefined
}
