import type { WireDraftItem } from '@/common/templates/templateRecord'
import { defineState } from '../state'

/** Where one kind of item keeps the content of its templates and drafts: in hidden items of its own. */
export interface TemplateHost {
  /** The rights area of its templates. */
  area: string
  /** The hidden item, as a draft's record names it. */
  find(itemID: number): WireDraftItem | undefined
  remove(itemID: number): void
  /** When the item that a draft edits was last changed. `key` is the draft's `originalPostID`. */
  lastChange(key: unknown): number | undefined
  /** The templates that the member's own items were made from, oldest first. */
  usedBy(userID: number): (number | null | undefined)[]
}

/** By kind, such as "task". */
export const templateHostsOf = defineState(() => new Map<string, TemplateHost>())
