import { DAY } from '@/lib/dates/units'
import { filled, toNumber, type WireNumber, type WireRecord } from '@/lib/wire'
import { idOf, type ItemRef } from '@/shell/items/itemRef'
import type { PageAnswer } from '@/shell/list/paging/pages'
import { toRepeat } from '@/tasks/item/toTask'
import type { WireTask } from '@/tasks/item/wireTask'
import { textOnOneLine } from '@/ui/markup/inert'

export interface WireResult extends ItemRef, Pick<WireTask, 'repeat'> {
  stateString?: string
  type: string
  /** A member has a `name` instead. */
  title?: string
  name?: string
  /** An article's title stands here. */
  curentVersion?: WireRecord<{ title?: string | null }>
  /** Markup. */
  text?: string
  location?: string
  createTime?: WireNumber
  deadline?: WireNumber | null
}

export interface SearchAnswer extends PageAnswer {
  results?: WireResult[]
}

export type SearchResult = ReturnType<typeof toResult>

/** Negative for a deadline that is still whole days away. Both are Unix seconds. */
export const daysOverdue = (deadline: number, midnight: number): number =>
  Math.trunc((midnight - deadline) / DAY) || 0

export function toResult(wire: WireResult) {
  return {
    ...wire,
    /** IDs repeat from one kind of item to the next. */
    resultKey: [wire.type, wire.taskID ?? idOf(wire), wire.dayID].filter(Boolean).join('-'),
    title: wire.title ?? filled(wire.curentVersion)?.title ?? wire.name ?? wire.headline ?? '',
    text: textOnOneLine(wire.text ?? ''),
    createTime: toNumber(wire.createTime),
    deadline: toNumber(wire.deadline),
    repeat: wire.repeat ? toRepeat(wire.repeat) : undefined,
  }
}

/** The text in pieces, of which every second one is a searched word. */
export function splitAtMatches(text: string, query: string): string[] {
  const words = query.match(/[\p{L}\p{N}]+/gu)
  return words ? text.split(new RegExp(`(${words.join('|')})`, 'iu')) : [text]
}
