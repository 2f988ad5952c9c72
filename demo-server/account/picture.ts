import { drawPicture } from '../files/pictures'
import { addFile, filesOf } from '../files/store'
import { memberOf } from '../hotel/hotel'
import type { DemoMember } from '../hotel/members'
import type { Demo } from '../state'
import { ticketsOf, toAttachment, type Ticket } from '../uploads/pools'

/**
 * A form that shows the member's present picture has no ID for it. This puts a copy of the picture into the form's
 * ticket, and gives the ID of the copy.
 */
export function adoptPicture(demo: Demo, userID: number, ticket: Ticket): number {
  const { image = '', name } = memberOf(demo, userID).record
  const stored = filesOf(demo).get(Number(/^images\/member\/(\d+)/.exec(image)?.[1]))
  const copy = addFile(demo, {
    title: name,
    mimeType: stored?.record.mimeType ?? 'image/svg+xml',
    content: stored?.content ?? drawPicture('portrait', name),
  })
  ticket.added.push(toAttachment(copy))
  return copy.ID
}

/** Makes what was uploaded, cropped or removed under the ticket the member's picture. */
export function bindPicture(demo: Demo, { record }: DemoMember, ticketID: string): void {
  const ticket = ticketsOf(demo).get(ticketID)
  const picture = ticket?.added.at(-1)
  if (picture && !ticket?.removedIDs.includes(picture.ID)) record.image = `images/member/${picture.ID}.png`
  else if (ticket?.removedIDs.length) record.image = ''
}
