import { FIRST_REFERENCE_ID } from '../../checklists/store'
import type { Demo } from '../../state'
import { attachmentsOf, createPool, ticketsOf } from '../../uploads/pools'
import type { TaskContent } from '../task'

type Attached = Pick<TaskContent, 'attachementPoolID' | 'checklistID'>

/**
 * The files and the checklist of an item after a save with that ticket. The files go into a new pool: the old one
 * may belong to a template, or to other occurrences too.
 */
export function attach(demo: Demo, ticketID: string, before: Attached = {}): Attached {
  const ticket = ticketsOf(demo).get(ticketID)
  if (!ticket) return { attachementPoolID: before.attachementPoolID, checklistID: before.checklistID }

  const known = attachmentsOf(demo, ticket.poolID ?? before.attachementPoolID)
  const all = [...known, ...ticket.added].filter(({ ID }) => !ticket.removedIDs.includes(ID))
  const files = new Map(all.filter(({ role }) => role !== 'checklist').map((file) => [file.ID, file]))
  const reference = all.findLast(({ role }) => role === 'checklist')
  const isRemoved = ticket.removedIDs.includes(FIRST_REFERENCE_ID + (before.checklistID ?? 0))
  const isGone = isRemoved || ticket.checklistID === before.checklistID
  ticket.checklistID = reference && Number(reference.item?.ID)
  return {
    attachementPoolID: createPool(demo, [...files.values()]),
    checklistID: ticket.checklistID ?? (isGone ? undefined : before.checklistID),
  }
}
