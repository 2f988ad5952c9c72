/*
 * Creates housekeeping works and moves them from status to status. A work points back to the one
 * before it through `previous`; the way forward is found by searching the list for that same
 * object. A status change is first checked against the table of transitions and then written in
 * place to the work, its neighbours and the room, so whoever holds those objects sees it at once.
 */
import type { HousekeepingStatus, WorkStatus } from '@/common/housekeeping/status/statuses'
import { dayFromToday } from '../clock'
import { refuse } from '../refusals'
import type { DemoChange, DemoEntry, DemoWork, Housekeeping } from './model'

const NOT_BEGUN: WorkStatus[] = ['open', 'rework', 'failed', 'waiting', 'delay']
const FINISHED: WorkStatus[] = ['done', 'inspection_pending']

/** What may be asked for, and in which statuses. */
const TRANSITIONS = {
  in_progress: [...NOT_BEGUN, 'paused'],
  paused: ['in_progress'],
  abort: ['in_progress', 'paused'],
  done: [...NOT_BEGUN, 'in_progress', 'no_cleaning'],
  open: FINISHED,
  rework: FINISHED,
} satisfies Record<string, WorkStatus[]>

export type RequestedStatus = keyof typeof TRANSITIONS

export const isRequestedStatus = (status: string): status is RequestedStatus =>
  Object.hasOwn(TRANSITIONS, status)

export const isFinished = (status: DemoChange['newStatus']): boolean => FINISHED.some((one) => one === status)

type Draft = Pick<DemoWork, 'day' | 'routine' | 'unit'> &
  Partial<Omit<DemoWork, 'entries'>> & { entries: Omit<DemoEntry, 'ID'>[] }

export function addWork(state: Housekeeping, draft: Draft): DemoWork {
  // IDs follow the length of the list, so they stay unique only while no work is taken out of it.
  // Entry IDs derive from them: the entries of work 12 get 120, 121 and so on, which leaves room
  // for ten per work.
  const ID = state.works.length + 1
  const work: DemoWork = {
    userID: 0,
    workStatus: 'open',
    flags: [],
    credits: 0,
    ...draft,
    ID,
    entries: draft.entries.map((entry, index) => ({ ...entry, ID: ID * 10 + index })),
    changes: [],
    observerIDs: [],
  }
  state.works.push(work)
  return work
}

export function followUpOf(state: Housekeeping, work: DemoWork): DemoWork | undefined {
  return state.works.find(({ previous }) => previous === work)
}

function roomStatusAfter(cleaning: DemoWork, inspection: DemoWork | undefined): HousekeepingStatus {
  if (inspection?.workStatus === 'done') return 'inspected'
  if (isFinished(cleaning.workStatus)) return 'clean'
  return cleaning.workStatus === 'rework' ? 'pickup' : 'dirty'
}

/** Moves a work on, and with it the work before and after it and the room. */
export function changeStatus(
  state: Housekeeping,
  work: DemoWork,
  requested: RequestedStatus,
  change: Omit<DemoChange, 'newStatus'>,
): void {
  const allowedIn: WorkStatus[] = TRANSITIONS[requested]
  if (!allowedIn.includes(work.workStatus)) refuse('The work has been changed in the meantime')
  const { previous } = work
  const followUp = followUpOf(state, work)

  const newStatus = requested === 'done' && followUp ? 'inspection_pending' : requested
  work.changes.push({ ...change, newStatus })
  // The history keeps 'abort', but the work falls back to 'open', even if it was in rework before
  // it was begun.
  work.workStatus = newStatus === 'abort' ? 'open' : newStatus
  // Only a work that belongs to nobody (userID 0) goes to whoever begins or finishes it.
  if (requested === 'in_progress' || requested === 'done') work.userID ||= change.userID

  // Needs the new status from above: an inspection opens once the cleaning is finished and waits
  // again as soon as it is not, even if it was done already.
  if (followUp) followUp.workStatus = isFinished(work.workStatus) ? 'open' : 'waiting'
  // Finishing an inspection finishes the cleaning too. Any other change to it puts a finished
  // cleaning back to inspection_pending and leaves an unfinished one alone.
  if (previous && (requested === 'done' || isFinished(previous.workStatus))) {
    previous.workStatus = work.workStatus === 'done' ? 'done' : 'inspection_pending'
  }

  // Only who has closed a room opens it again.
  const isClosed = ['out_of_order', 'out_of_service'].includes(work.unit.housekeepingStatus ?? '')
  if (work.routine.variant === 'housekeeping' && work.day === dayFromToday(0) && !isClosed) {
    work.unit.housekeepingStatus = previous
      ? roomStatusAfter(previous, work)
      : roomStatusAfter(work, followUp)
  }
}
