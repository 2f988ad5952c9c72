import { ajax } from '@/core/http/ajax'
import { HttpFailure } from '@/core/http/request'
import type { UserRecord } from '@/core/members/records'
import { prepareSettings } from '@/core/settings/settingsApi'
import type { BaseData } from '@/core/zubs/api'
import { buildZubMap, toIdLists } from '@/core/zubs/buildZubMap'
import { showLockedZubs } from '@/core/zubs/locked/showLockedZubs'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { rootBus } from '@/lib/rootBus'
import { within } from '@/lib/within'
import { heldSession } from './auth'
import { setMember } from './currentMember'
import { reportProgress } from './events'
import { behindFirstScreen } from './firstScreen'
import { failureReasons, LoginFailure } from './LoginFailure'

/** For the settings, which a login can do without. */
const LONGEST_WAIT_MS = 2000
/** For everything. What comes later is stored, and is there for the next try. */
const LONGEST_LOAD_MS = 60_000

let freshStart = false
/** The session that the zubs held were assembled in. */
let assembledFor: ReturnType<typeof heldSession>

/** After the member has changed their first settings, answers cached before that must not be used. */
export function requireFreshStart(): void {
  freshStart = true
}

/** One answer to build from. A stored one will do unless `fresh`; the server's then serves the next assembly. */
async function readPart<Path extends keyof BaseData>(
  path: Path,
  fresh: boolean,
  onFresh?: (answer: BaseData[Path]) => void,
): Promise<BaseData[Path]> {
  const request = ajax<BaseData[Path] | null>(path)
  const readFresh = async () => {
    const answer = await request.recache()
    // What is not even a refusal comes from somebody else, such as the hotel's wifi.
    if (!answer?.success) throw new HttpFailure({ method: 'GET', url: path })
    onFresh?.(answer)
    return answer
  }

  const stored = fresh ? null : await request.stored()
  if (stored?.success) behindFirstScreen(readFresh)
  const answer = stored?.success ? stored : await readFresh()
  if (!fresh) reportProgress({ add: 10 })
  return answer
}

function noteLockedZubs({ lockedZubs, names }: BaseData['zub.json']): void {
  if (Object.keys(lockedZubs ?? {}).length === 0) return
  freshStart = false
  showLockedZubs(lockedZubs ?? {}, names ?? {})
}

async function loadBaseData(fresh: boolean): Promise<BaseData> {
  const [zubList, groups, zub2user, group2user] = await Promise.all([
    readPart('zub.json', fresh, noteLockedZubs),
    readPart('group.json', fresh),
    readPart('zub2user.json', fresh),
    readPart('group2user.json', fresh),
    zubGlobals.ensureLoaded(),
    // The home screen's stream asks for them next. Along with the base data they cost a first login no time.
    within(LONGEST_WAIT_MS, prepareSettings()),
  ])
  return {
    'zub.json': zubList,
    'group.json': groups,
    'zub2user.json': zub2user,
    'group2user.json': group2user,
  }
}

function publish(data: BaseData): void {
  zubs.set(buildZubMap(data))
  zubs.setNames(data['zub.json'].names)
  zubs.setHelpZubs(data['zub.json'].helpZubs)
  zubs.setGroup2User(toIdLists(data['group2user.json'].group2user))
  zubs.setUser2Groups(toIdLists(data['group2user.json'].user2group))
}

/**
 * Assembles the zubs, groups and memberships and makes `member` the logged-in member. Pass `fresh` when they
 * are known to have changed. Rejects with a `LoginFailure`, leaving what was assembled before.
 */
export async function initSession(
  member: UserRecord,
  { fresh = freshStart } = {},
): Promise<{ isCache: boolean }> {
  const session = heldSession()
  // A login has just read them. The settings held will do if this fails.
  if (session && assembledFor === session) zubGlobals.refresh().catch(() => undefined)

  try {
    if (session?.member.ID !== member.ID) throw new Error('The session is not theirs')
    const data = await within(LONGEST_LOAD_MS, loadBaseData(fresh))
    if (!data) throw new HttpFailure({ method: 'GET', url: 'zub.json' })
    if (heldSession() !== session) throw new Error('The session ended meanwhile')
    reportProgress({ set: 99 })
    publish(data)
    assembledFor = session
  } catch (cause) {
    throw new LoginFailure(failureReasons.data, { cause })
  }

  setMember(member)
  reportProgress({ set: 100 })
  const result = { isCache: !fresh }
  rootBus.emit('loginComplete', result)
  return result
}
