import { FIRST_REFERENCE_ID } from '../../checklists/store'
import { defineState, type Demo } from '../../state'
import { attachmentsOf, createPool, ticketsOf } from '../../uploads/pools'
import type { TaskContent } from '../task'

type Attached = Pick<TaskContent, 'attachementPoolID' | 'checklistID'>

/** By an item's pool, the one that it had before its last edit. */
const formerPoolsOf = defineState(() => new Map<number, number | undefined>())

/** Whether that is the item's pool, or was until others saved it while a form was open. */
const isOwnPool = (demo: Demo, poolID: number, own?: number): boolean =>
  own !== undefined && (own === poolID || isOwnPool(demo, poolID, formerPoolsOf(demo).get(own)))

/**
 * The files and the checklist of an item after a save with that ticket. The files go into a new pool: the old one
 * may belong to a template, or to other occurrences too.
 */
export function attach(demo: Demo, ticketID: string, before: Attached = {}): Attached {
  const ticket = ticketsOf(demo).get(ticketID)
  if (!ticket) return { attachementPoolID: before.attachementPoolID, checklistID: before.checklistID }

  const { attachementPoolID: own } = before
  const isBorrowed = ticket.poolID !== undefined && !isOwnPool(demo, ticket.poolID, own)
  const known = attachmentsOf(demo, isBorrowed ? ticket.poolID : own)
  const all = [...known, ...ticket.added].filter(({ ID }) => !ticket.removedIDs.includes(ID))
  const files = new Map(all.filter(({ role }) => role !== 'checklist').map((file) => [file.ID, file]))
  const reference = all.findLast(({ role }) => role === 'checklist')
  const isRemoved = ticket.removedIDs.includes(FIRST_REFERENCE_ID + (before.checklistID ?? 0))
  const isGone = isRemoved || ticket.checklistID === before.checklistID
  ticket.checklistID = reference && Number(reference.item?.ID)
  const attachementPoolID = createPool(demo, [...files.values()])
  formerPoolsOf(demo).set(attachementPoolID, own)
  return {
    attachementPoolID,
    checklistID: ticket.checklistID ?? (isGone ? undefined : before.checklistID),
  }
}
