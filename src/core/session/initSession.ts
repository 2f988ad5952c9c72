import { ajax } from '@/core/http/ajax'
import type { UserRecord } from '@/core/members/records'
import type { BaseData } from '@/core/zubs/api'
import { buildZubMap, toIdLists } from '@/core/zubs/buildZubMap'
import { showLockedZubs } from '@/core/zubs/locked/showLockedZubs'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { rootBus } from '@/lib/rootBus'
import { setMember } from './currentMember'
import { followUpDone } from './entryRoutes'
import { reportProgress } from './events'
import { failureReasons, LoginFailure } from './LoginFailure'

let freshStart = false

/** After the member has changed their first settings, answers cached before that must not be used. */
export function requireFreshStart(): void {
  freshStart = true
}

/** One answer to build from. A cached one will do unless `fresh`; the fresh one then serves the next assembly. */
async function readPart<Path extends keyof BaseData>(
  path: Path,
  fresh: boolean,
  onFresh?: (answer: BaseData[Path]) => void,
): Promise<BaseData[Path]> {
  const request = ajax<BaseData[Path] | null>(path)
  const handleFresh = (answer: BaseData[Path] | null) => {
    if (answer?.success) onFresh?.(answer)
  }

  if (!fresh) {
    const first = await request.getc().update(handleFresh)
    // What is not even a refusal may be a damaged cache entry, so the server gets the last word.
    if (first?.success === false) throw new Error(`${path} was refused`)
    if (first?.success) {
      reportProgress({ add: 10 })
      return first
    }
  }
  const answer = await request.recache()
  if (!answer?.success) throw new Error(`${path} gave no data`)
  handleFresh(answer)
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
  const sessionID = ajax.getSI()
  // The settings held will do if this fails.
  if (zubGlobals.zub) zubGlobals.refresh().catch(() => undefined)

  try {
    const data = await loadBaseData(fresh)
    await followUpDone()
    if (ajax.getSI() !== sessionID) throw new Error('The session ended meanwhile')
    reportProgress({ set: 99 })
    publish(data)
  } catch (cause) {
    throw new LoginFailure(failureReasons.data, { cause })
  }

  setMember(member)
  reportProgress({ set: 100 })
  const result = { isCache: !fresh }
  rootBus.emit('loginComplete', result)
  return result
}
