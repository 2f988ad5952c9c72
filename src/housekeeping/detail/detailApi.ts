/*
 * Reads the details of a work from the server and sends the changes made to it. Answers are
 * checked before they are used, so callers meet a refusal as a rejected promise and need not look
 * for it in the result. Wire values are then turned into the numbers, flags and lists that the
 * types here promise.
 */
import { toLabel, type LabelRecord, type WireLabel } from '@/common/housekeeping/setup/labelRecord'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import type { HousekeepingStatus } from '@/common/housekeeping/status/statuses'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { path } from '@/lib/path'
import { readEach, toFlag, toList, toNumber, toText, type WireFlag, type WireNumber } from '@/lib/wire'
import type { WorkGroupRecord } from '../works/workRecords'
import { toWorkGroup, type WireWorkGroup } from '../works/workWire'

/** A work, and what the current member may do with it. */
export interface WorkDetails {
  work: WorkGroupRecord
  activateableLabels: LabelRecord[]
  deactivateableLabels: LabelRecord[]
  /** May finish, reopen and send back. */
  canChangeStatus: boolean
  /** May start and pause. */
  canSetWorkStatus: boolean
  /** The codes of the smart tags at the place. */
  tagCodes: string[]
  isObserver: boolean
}

/**
 * Shared by the details and by the answer to `observe`, so that both find out in the same way
 * whether the member observes.
 */
interface WithRoles {
  ownRole?: string[] | null
}

export interface DetailsAnswer extends WithRoles {
  success: boolean
  work: WireWorkGroup
  activateableLabels?: WireLabel[]
  deactivateableLabels?: WireLabel[]
  canChangeStatus?: WireFlag
  canSetWorkStatus?: WireFlag
  mobileTags?: { code: WireNumber }[]
}

export type RequestedStatus = 'in_progress' | 'paused' | 'done' | 'open' | 'rework' | 'abort'

/** Why a work is sent back. */
export interface ReworkResult {
  result: string
  ticket?: string
}

export type LabelAction = 'activate' | 'deactivate'

/**
 * The last part of the address, used for works and reservations alike: activating a label of a
 * work posts to `housekeeping/work/addLabel`.
 */
const LABEL_ENDPOINTS = { activate: 'addLabel', deactivate: 'removeLabel' }

/**
 * The base of all changes below. `Answer` is only a claim about the shape, which nothing checks at
 * run time, so its fields are still converted where they are read.
 */
const write = <Answer>(endpoint: string, body?: object) =>
  ajax<Answer>(endpoint).post(body).then(ensureNotRefused)

const isObserver = ({ ownRole }: WithRoles) => toList(ownRole).includes('observer')

/**
 * `type` is only handed on to `toWorkGroup`. Tag codes may arrive as numbers and are compared as
 * text from here on; empty ones are dropped.
 */
export function toWorkDetails(answer: DetailsAnswer, type?: BasicSettingsType): WorkDetails {
  return {
    work: toWorkGroup(answer.work, type),
    activateableLabels: readEach(answer.activateableLabels, toLabel),
    deactivateableLabels: readEach(answer.deactivateableLabels, toLabel),
    canChangeStatus: toFlag(answer.canChangeStatus),
    canSetWorkStatus: toFlag(answer.canSetWorkStatus),
    tagCodes: readEach(answer.mobileTags, ({ code }) => toText(code)).filter(Boolean),
    isObserver: isObserver(answer),
  }
}

/** A refusal rejects. */
export const detailApi = {
  // The check comes first, so `toWorkDetails` is not given an answer without success.
  details: async (workID: number, type?: BasicSettingsType): Promise<WorkDetails> =>
    toWorkDetails(
      ensureSuccess(await ajax<DetailsAnswer>('housekeeping/work/details').post({ workID })),
      type,
    ),

  /** Gives the seconds until the work may be completed. */
  async setStatus(workID: number, status: RequestedStatus, result?: ReworkResult): Promise<number> {
    // Spreading an undefined `result` adds no fields: finishing work 7 sends just `workID` and
    // `status`, while sending it back adds `result` and perhaps `ticket`.
    const body = { workID, status, ...result }
    const answer = await write<{ timeRemaining?: WireNumber }>('housekeeping/allocatedWork/status', body)
    return toNumber(answer.timeRemaining)
  },

  /** Gives whether the member observes the work now. */
  observe: (workID: number, observe: boolean) =>
    write<WithRoles>('housekeeping/work/observe', { workID, observe }).then(isObserver),

  // Takes the ID of the work group, whereas the next method changes the label on the reservation,
  // under another address.
  switchWorkLabel: (workGroupID: number, labelID: number, action: LabelAction) =>
    write(`housekeeping/work/${LABEL_ENDPOINTS[action]}`, { workGroupID, labelID }),

  switchReservationLabel: (reservationID: number | undefined, labelID: number, action: LabelAction) =>
    write(`housekeeping/unitStatus/${LABEL_ENDPOINTS[action]}`, { reservationID, labelID }),

  passOn: (workID: number, userID: number) => write('housekeeping/work/passOnWork', { workID, userID }),

  // The ID is part of the address, so no body is sent.
  unassign: (workID: number) => write(path`housekeeping/workGroups/${workID}/unassign`),

  /** Gives the ID of the work that the change has made necessary, or 0. */
  async setRoomStatus(work: WorkGroupRecord, housekeepingStatus: HousekeepingStatus): Promise<number> {
    // The status belongs to the unit, so the unit is in the address. `fromWorkID` names the work
    // from which it was changed.
    const answer = await write<{ newWorkCreated?: WireNumber | false }>(
      path`work-units/${work.workUnit.ID}/status`,
      { fromWorkID: work.ID, housekeepingStatus },
    )
    return toNumber(answer.newWorkCreated)
  },
}
