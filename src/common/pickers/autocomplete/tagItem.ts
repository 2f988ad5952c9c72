import type { TreeInputValue } from '@/core/reference/tree'
import { isGroupRecord, type Recipient } from '../recipients/recipientRef'

/** Something typed that no list offers. Stored items name it `name` or `text`. */
interface FreeTag {
  ID: null
  type: 'tag'
  name?: string
  text?: string
  shortName: string
}

export type Suggestion = Recipient | TreeInputValue
export type TagItem = Suggestion | FreeTag

export function getTagClass(item: TagItem): 'user' | 'group' | 'category' | 'tag' {
  if ('type' in item) return item.type
  return isGroupRecord(item) ? 'group' : 'user'
}

export function getRecipientName(item: TagItem): string {
  return item.ID === null ? (item.name ?? item.text ?? '') : item.name
}
