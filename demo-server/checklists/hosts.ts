import type { Caller } from '../api'
import type { Fields } from '../fields'
import { defineState, type Demo } from '../state'
import type { Mode } from './store'

export type Family = 'tm2' | 'housekeeping' | 'handover'

/** A task or a work, as its checklist needs to know it for one caller. */
export interface HostItem {
  /** Holds over the checklist's own mode. */
  mode?: Mode
  /** The checklist that the item has now. An earlier one, or one that was removed, takes no more answers. */
  checklistID: number | undefined
  mayAnswer: boolean
  /** The caller may change what others have answered. */
  mayOverride: boolean
  /** Why nobody may answer just now: "expired", "notCompletableYet", or "discarded" with a description. */
  obstacle?: { key: string; description?: string }
  /** Told of each stored answer. What it returns (`info`, `actions`) becomes part of the reply. */
  onAnswer(progress: { isComplete: boolean }): object
}

/** Finds the item that a request's subject names. */
type Host = (subject: Fields, caller: Caller) => HostItem | undefined

export const hostsOf = defineState(() => new Map<Family, Host>())

export function registerChecklistHost(demo: Demo, family: Family, host: Host): void {
  hostsOf(demo).set(family, host)
}
