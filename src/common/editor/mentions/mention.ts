import { groupStyle } from '@/shell/groups/groupStyle'
import { textToHtml } from '@/ui/markup/inert'

/** A member, or with `meta` or `isPublic` a group. */
export interface Mentioned {
  ID: number
  name?: string
  position?: string
  isPublic?: number
  meta?: { color?: string }
}

/** What mentions need of a recipient search. */
export interface MentionSearch {
  /** Loads the index; nothing to wait for once that is there. */
  onFocusInput(): unknown
  search(query: string): readonly { ref: string }[]
  resultToModel(result: { ref: string }): Mentioned | null | undefined
  getInfo(memberID: number): string
  destroy(): void
}

export const isGroup = (model: Mentioned) => 'meta' in model || 'isPublic' in model

/** The query that the text before the caret ends in, and where its "@" stands. Ordinary spaces belong to it. */
export function findMention(textBeforeCaret: string): { query: string; start: number } | undefined {
  const match = /@([^\u00A0,:\r@]*)$/.exec(textBeforeCaret)
  const query = match?.[1]?.trim()
  return match && query ? { query, start: match.index } : undefined
}

/** The no-break space after it ends the query, and gives the caret a place outside the link. */
export function mentionHtml(model: Mentioned): string {
  const text = textToHtml(`@${model.name ?? ''}`)
  if (!isGroup(model)) return `<a href="/user/show/${model.ID}">${text}</a>&nbsp;`
  const { background, color } = groupStyle(model.meta?.color)
  const style = `background: ${background}; color: ${color}`
  return `<a href="#!/user?groupID=${model.ID}" class="group" style="${style}">${text}</a>&nbsp;`
}
