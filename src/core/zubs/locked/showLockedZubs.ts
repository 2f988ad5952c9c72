import { dialogs } from '@/ui/dialogs/dialogs'
import type { LockState } from '../api'
import LockedZubsSheet from './LockedZubsSheet.vue'

let hasRun = false

/** Tells the member, once in an app run, which of their zubs do not admit this device yet. */
export function showLockedZubs(states: Record<string, LockState>, names: Record<string, string>): void {
  if (hasRun) return
  hasRun = true

  const all = Object.entries(states).map(([ID, state]) => ({ ID: Number(ID), name: names[ID] ?? '', state }))
  const locked = all.filter(({ state }) => state !== 'approved')
  if (locked.length < all.length)
    console.error('An approved zub was pushed to the locked zubs array. Backend error?')
  if (locked.length > 0) dialogs.open(LockedZubsSheet, { locked }, { outlivesScreen: true })
}
