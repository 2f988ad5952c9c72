/*
 * Lets one member at a time edit an item, by a lock that runs out unless it is renewed. `lock`
 * takes it, `refreshLock` extends it and `unlock` gives it back; the last two need a live lock of
 * the caller. Detail answers use `isLocked` to tell the other members.
 */
import type { Api, Call } from '../api'
import { refuse } from '../refusals'
import { defineState, type Demo } from '../state'

const LIFETIME_MS = 15 * 60_000

interface WriteLock {
  ID: number
  userID: number
  renewedAt: number
}

const locksOf = defineState(() => ({ lastID: 0, byItem: new Map<string, WriteLock>() }))

/**
 * Locks are kept by text such as 'repair/12', as items of different types may share an ID.
 */
const keyOf = (itemType: string, itemID: number) => `${itemType}/${itemID}`

/**
 * An expired lock is not deleted but treated as absent, and the next `lock` overwrites it. At
 * exactly 15 minutes it has expired.
 */
function liveLock(demo: Demo, key: string): WriteLock | undefined {
  const lock = locksOf(demo).byItem.get(key)
  return lock && Date.now() - lock.renewedAt < LIFETIME_MS ? lock : undefined
}

/** The `isLocked` of a detail answer: 1 while another member is editing the item. */
export function isLocked(demo: Demo, itemType: string, itemID: number, userID: number): 0 | 1 {
  const lock = liveLock(demo, keyOf(itemType, itemID))
  return lock && lock.userID !== userID ? 1 : 0
}

export function writeLockRoutes(api: Api): void {
  const keyIn = ({ body }: Call) => keyOf(body.text('itemType'), body.number('itemID'))

  function ownLock(call: Call): WriteLock {
    const lock = liveLock(api.demo, keyIn(call))
    // Without a live lock the left side is undefined, so a missing, an expired and another
    // member's lock are refused alike.
    return lock?.userID === call.userID ? lock : refuse('no locks found')
  }

  api.post('postWriteLock/lock', (call) => {
    // This also refuses the member who holds the lock; to keep it, they have to use `refreshLock`.
    if (liveLock(api.demo, keyIn(call))) refuse('item already locked')
    const locks = locksOf(api.demo)
    const writeLock = { ID: ++locks.lastID, userID: call.userID, renewedAt: Date.now() }
    locks.byItem.set(keyIn(call), writeLock)
    return { success: true, writeLock }
  })

  api.post('postWriteLock/refreshLock', (call) => {
    const lock = ownLock(call)
    // Changes the object that the map holds, so the new time counts at once.
    lock.renewedAt = Date.now()
    return { success: true, writeLocks: [lock] }
  })

  api.post('postWriteLock/unlock', (call) => {
    const lock = ownLock(call)
    locksOf(api.demo).byItem.delete(keyIn(call))
    return { success: true, deletedLocks: [lock.ID] }
  })
}
