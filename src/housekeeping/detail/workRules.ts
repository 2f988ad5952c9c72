import type { BasicSettings } from '@/common/housekeeping/setup/setupState'
import { isFinished, roomFlagsOf } from '@/common/housekeeping/status/statuses'
import { isRecord, toList } from '@/lib/wire'
import type { WorkGroupRecord, WorkStatusChangeRecord } from '../works/workRecords'

interface AdditionalFlags {
  additionalFlags: readonly string[]
}

export const isWaiting = (status: string): boolean =>
  ['open', 'rework', 'failed', 'waiting', 'delay'].includes(status)

export function isAdditional({ flags = [] }: WorkGroupRecord, { additionalFlags }: AdditionalFlags): boolean {
  return flags.some((flag) => additionalFlags.includes(flag))
}

/** The work before, the work itself and the work after, as far as they exist. */
export function chainOf(work: WorkGroupRecord): WorkGroupRecord[] {
  return [work.previousWork ?? [], work, work.followUpWork ?? []].flat()
}

/** The work that a pass-on moves. */
export const movedOf = (work: WorkGroupRecord): WorkGroupRecord =>
  chainOf(work).find(({ ID }) => ID === work.reassignToID) ?? work

/** What a status comes to, since several stand for a work that is finished, or that has to be done. */
export function phaseOf(status: string): string {
  if (isFinished(status)) return 'done'
  return isWaiting(status) || status === 'abort' ? 'open' : status
}

/** How often the works of the room have been finished, or set back. */
export const timesIn = (phase: 'done' | 'open', work: WorkGroupRecord): number =>
  chainOf(work)
    .flatMap(({ statusChanges }) => statusChanges)
    .filter(({ newStatus }) => phaseOf(newStatus) === phase).length

/** What has become of one of the room's works. */
export const historyOf = (workID: number, work: WorkGroupRecord): WorkStatusChangeRecord[] =>
  chainOf(work).find(({ ID }) => ID === workID)?.statusChanges ?? []

/** The work whose status says where the unit stands. */
export function displayWorkOf(work: WorkGroupRecord, variant: AdditionalFlags): WorkGroupRecord {
  const { previousWork, followUpWork } = work
  if (isAdditional(work, variant)) return work
  if (followUpWork && isFinished(work.workStatus)) return followUpWork
  return previousWork && !isFinished(previousWork.workStatus) ? previousWork : work
}

/** The reason for which the work was sent back, until it is done again. */
export function reworkResultOf({ statusChanges }: WorkGroupRecord): string | undefined {
  const latest = statusChanges.findLast(({ newStatus }) => newStatus === 'rework' || isFinished(newStatus))
  return latest?.newStatus === 'rework' ? latest.result : undefined
}

export type NoCleaningReason = 'dnd' | 'service_refused' | 'green_choice'

export function noCleaningReasonOf(work: WorkGroupRecord, hasOption: boolean): NoCleaningReason | undefined {
  const reasons: NoCleaningReason[] = hasOption ? ['dnd', 'service_refused', 'green_choice'] : ['dnd']
  return reasons.find((reason) => roomFlagsOf(work.workUnit).includes(reason))
}

export function labelIsSelected({ works }: WorkGroupRecord, ID: number): boolean {
  return works.some(({ workLabels }) => workLabels.some(({ labelID }) => labelID === ID))
}

export interface GuestNote {
  kind: 'traces' | 'guestNotes' | 'notes'
  condition: string
  text: string
}

export function guestNotesOf({ works }: WorkGroupRecord, settings: BasicSettings): GuestNote[] {
  const notes = works.flatMap(({ condition, fromUnitStatus: reservation }) => {
    if (!reservation) return []
    const note = (kind: GuestNote['kind'], text: unknown): GuestNote[] =>
      text && typeof text === 'string' ? [{ kind, condition, text }] : []
    return [
      ...note('traces', !settings.hideTraces && reservation.custom?.text),
      ...note('guestNotes', !settings.hideGuestNotes && reservation.custom?.guestNotes),
      ...toList(reservation.notes).flatMap((entry) => note('notes', isRecord(entry) ? entry.text : entry)),
    ]
  })
  // Compared by their text, because a reservation that is part of its entry may have no ID.
  return notes.filter(
    (note) => note === notes.find(({ kind, text }) => kind === note.kind && text === note.text),
  )
}
