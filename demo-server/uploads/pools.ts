import type { Fields } from '../fields'
import type { FileRecord } from '../files/store'
import { defineState, type Demo } from '../state'

/** A file, an outside link or a reference to an item. */
export interface Attachment extends Omit<FileRecord, 'role'> {
  role: string
  /** Here simply its ID, so that it names the file in every ticket. */
  index: number
  hidden: number
  item?: Record<string, unknown>
}

/** The attachments of one item or comment. */
interface Pool {
  ID: number
  sort: string
  attachments: Attachment[]
}

/** What a form has done since it asked for its ticket. It takes effect when the item is saved. */
export interface Ticket {
  added: Attachment[]
  removedIDs: number[]
  /** The pool that the form began with, such as a template's. */
  poolID?: number
  /** The checklist that its last save attached. */
  checklistID?: number
}

export const poolsOf = defineState(() => new Map<number, Pool>())
export const ticketsOf = defineState(() => new Map<string, Ticket>())

export function toAttachment(file: FileRecord): Attachment {
  return { ...file, index: file.ID, hidden: 0 }
}

function addPool(demo: Demo, attachments: Attachment[]): Pool {
  const pool = { ID: poolsOf(demo).size + 1, sort: 'ID', attachments }
  poolsOf(demo).set(pool.ID, pool)
  return pool
}

/** For seeds: `createPool(demo, [addPicture(demo, 'Leak')])`. Gives the pool's ID. */
export function createPool(demo: Demo, files: (FileRecord | Attachment)[] = []): number {
  return addPool(
    demo,
    files.map((file) => ('index' in file ? { ...file } : toAttachment(file))),
  ).ID
}

/**
 * Applies a save request's ticket to the item's pool, which is made when the item has none yet. Gives the pool's ID:
 *
 *     item.poolID = bindTicket(demo, body.text('ticket', ''), item.poolID)
 */
export function bindTicket(demo: Demo, ticketID: string, poolID?: number | null): number {
  const pool = poolsOf(demo).get(poolID ?? 0) ?? addPool(demo, [])
  const { added = [], removedIDs = [] } = ticketsOf(demo).get(ticketID) ?? {}
  // A ticket stays valid, as a draft is saved with it again and again.
  const fresh = added.filter(({ ID }) => !pool.attachments.some((known) => known.ID === ID))
  pool.attachments = [...pool.attachments, ...fresh].filter(({ ID }) => !removedIDs.includes(ID))
  return pool.ID
}

export function attachmentsOf(demo: Demo, poolID?: number | null): Attachment[] {
  return poolsOf(demo).get(poolID ?? 0)?.attachments ?? []
}

/** The fields to spread into an item's or comment's answer. */
export function embedAttachments(demo: Demo, poolID?: number | null) {
  const pool = poolsOf(demo).get(poolID ?? 0)
  return {
    attachements: pool?.attachments ?? [],
    attachementPoolID: pool?.ID ?? null,
    attachementPool: pool ? { ID: pool.ID, sort: pool.sort } : null,
  }
}

/** Every copy of an attachment, in pools and in tickets. */
export function findAttachments(demo: Demo, ID: number): Attachment[] {
  const lists = [
    ...[...poolsOf(demo).values()].map((pool) => pool.attachments),
    ...[...ticketsOf(demo).values()].map((ticket) => ticket.added),
  ]
  return lists.flat().filter((attachment) => attachment.ID === ID)
}

type PoolFinder = (target: Fields) => number | undefined

const findersOf = defineState((): PoolFinder[] => [])

/** Lets a reference's `directlyAddTo` name an area's items. `find` gives the item's pool ID, if it knows the item. */
export function registerPoolFinder(demo: Demo, find: PoolFinder): void {
  findersOf(demo).push(find)
}

export function findPool(demo: Demo, target: Fields): Pool | undefined {
  const poolID = findersOf(demo)
    .map((find) => find(target))
    .find(Boolean)
  return poolsOf(demo).get(poolID ?? 0)
}
