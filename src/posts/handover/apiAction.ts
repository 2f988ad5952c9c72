import type { WireFlag } from '@/lib/wire'

/** One field of the form that a partner's action asks to be filled in. */
export interface ApiActionFieldRecord {
  /** The partner's own key for it. */
  field?: string
  /** Set for a field that the server treats like a custom one. It is also its label. */
  name?: string
  type?: string
  optional?: WireFlag
  meta?: { freetext?: WireFlag; treeID?: number | string; select?: unknown } | null
}

/** What the partner who has written a handover can be asked to do. */
export interface ApiActionRecord {
  action: string
  name?: string
  fields?: readonly ApiActionFieldRecord[] | null
}
