import { zubs } from '@/core/zubs/zubs'
import { groupStyle } from '@/shell/groups/groupStyle'
import { editHtml, textToHtml } from '@/ui/markup/inert'
import { isGroupRecord, type Recipient } from '../../pickers/recipients/recipientRef'

/** The query that the text before the caret ends in, and where its "@" stands. Ordinary spaces belong to it. */
export function findMention(textBeforeCaret: string): { query: string; start: number } | undefined {
  const match = /@([^\u00A0,:\r@]*)$/.exec(textBeforeCaret)
  const query = match?.[1]?.trim()
  return match && query ? { query, start: match.index } : undefined
}

export const mentionLink = (userID: number | string) => `href="/user/show/${userID}"`

/** The no-break space after it ends the query, and gives the caret a place outside the link. */
export function mentionHtml(model: Recipient): string {
  const text = textToHtml(`@${model.name}`)
  if (!isGroupRecord(model)) return `<a ${mentionLink(model.ID)}>${text}</a>&nbsp;`
  const { background, color } = groupStyle(model.meta?.color)
  const style = `background: ${background}; color: ${color}`
  return `<a href="#!/user?groupID=${model.ID}" class="group" style="${style}">${text}</a>&nbsp;`
}

/** Leaves only the names of those whom the zub does not know. */
export function withoutStrangers(html: string, zubID: number): string {
  if (!html.includes('href=')) return html
  return editHtml(html, (body) => {
    for (const link of body.querySelectorAll('a')) {
      const [, userID, groupID] =
        /^(?:\/user\/show\/(\d+)|#!\/user\?groupID=(\d+))$/.exec(link.getAttribute('href') ?? '') ?? []
      const isStranger =
        (userID && !zubs.isUserInZub(Number(userID), zubID)) ||
        (groupID && !zubs.getGroup(Number(groupID), zubID))
      if (isStranger) link.replaceWith(...link.childNodes)
    }
  })
}
