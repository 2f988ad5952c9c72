import { memberOf, membersOfGroup } from '../hotel/hotel'
import type { Demo } from '../state'

/** Everybody whom a text mentions, by name or with their group. */
export function mentionedIn(demo: Demo, html: string): number[] {
  const found = (pattern: RegExp) => [...html.matchAll(pattern)].map((match) => Number(match[1]))
  const members = found(/href="#!\/user\?groupID=(\d+)"/g).flatMap((ID) => membersOfGroup(demo, ID))
  return [...found(/href="\/user\/show\/(\d+)"/g), ...members.map(({ ID }) => ID)]
}

/** For seeds: "@3" in a text mentions that member. */
export function withMentions(demo: Demo, text: string): string {
  const mention = (_match: string, ID: string) =>
    `<a href="/user/show/${ID}">@${memberOf(demo, Number(ID)).record.name}</a>`
  return `<p>${text.replace(/@(\d+)/g, mention)}</p>`
}
