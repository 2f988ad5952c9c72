/*
 * Turns the status fields of a room into words such as "Vacant & dirty", and lists the
 * housekeeping statuses that an owner can use. A room's housekeeping status first passes through
 * `shownAs`, which folds "inspected" into "clean" where the set-up has no inspection. The text is
 * then sought in a fixed order: the flags if there is no status, a closing status, the row for the
 * pair, and last the single texts joined by commas. The set-up is looked up at each call, and no
 * result is kept here.
 */
import { mark, t, tKey } from '@/i18n/lang'
import { qvFinishSetup, type SetupOwner } from '../qvFinishSetup'
import { isInspecting } from '../setup/setupState'
import { roomFlagsOf, type FrontOfficeStatus, type HousekeepingStatus, type RoomStatuses } from './statuses'
import { translateSettingConditionToText } from './workStatusTexts'

interface StatusPair {
  housekeepingStatus: HousekeepingStatus
  frontOfficeStatus: FrontOfficeStatus
  text: string
}

/**
 * Looked up with any string: a key that is absent, such as "dnd" or "fo_state_unknown", ends as an
 * empty text, which the joined lists leave out.
 */
const SINGLE_TEXTS: Partial<Record<string, string>> = {
  clean: mark('Clean', 'housekeeping'),
  dirty: mark('Dirty', 'housekeeping'),
  pickup: mark('Pickup', 'housekeeping'),
  inspected: mark('Inspected', 'housekeeping'),
  out_of_service: mark('Out of service', 'housekeeping'),
  out_of_order: mark('Out of order', 'housekeeping'),
  vacant: mark('Vacant', 'housekeeping'),
  occupied: mark('Occupied', 'housekeeping'),
  has_dayuse: mark('Day use', 'housekeeping'),
  is_shared: mark('Shared', 'housekeeping'),
}

/**
 * These flags take the wording of a setting condition, so a zub's own word for "checkout" also
 * reaches rooms with `has_departure`.
 */
const CONDITION_OF_FLAG: Partial<Record<string, string>> = {
  has_arrival: 'checkin',
  has_departure: 'checkout',
  has_stayover: 'stay',
}

/** Where nothing is inspected, an inspected room is just clean. */
export const shownAs = (status: RoomStatuses['housekeepingStatus'], owner: SetupOwner) =>
  status === 'inspected' && !isInspecting(qvFinishSetup.stateOf(owner)) ? 'clean' : (status ?? '')

/** The text of one housekeeping status, front-office status or room flag. */
export function translateWorkUnitStatus(value: string | null | undefined, owner: SetupOwner): string {
  const status = shownAs(value, owner)
  const condition = CONDITION_OF_FLAG[status]
  if (condition) return translateSettingConditionToText(condition, owner)
  const text = SINGLE_TEXTS[status]
  return text ? tKey(text, 'housekeeping') : ''
}

function pair(housekeepingStatus: HousekeepingStatus, frontOfficeStatus: FrontOfficeStatus, text: string) {
  return { housekeepingStatus, frontOfficeStatus, text }
}

/**
 * Built anew at each call, as the rows depend on the owner's settings and the texts on the current
 * language.
 */
function pairsOf(owner: SetupOwner): StatusPair[] {
  const { disableOutOfServiceCleaning = true, disableOutOfOrderCleaning = true } =
    qvFinishSetup.stateOf(owner)?.settings.basicSettings ?? {}
  return [
    pair('dirty', 'vacant', t('Vacant & dirty', 'housekeeping')),
    pair('pickup', 'vacant', t('Vacant & pickup', 'housekeeping')),
    pair('clean', 'vacant', t('Vacant & clean', 'housekeeping')),
    pair('inspected', 'vacant', t('Vacant, clean & inspected', 'housekeeping')),
    pair('dirty', 'occupied', t('Occupied & dirty', 'housekeeping')),
    pair('pickup', 'occupied', t('Occupied & pickup', 'housekeeping')),
    pair('clean', 'occupied', t('Occupied & clean', 'housekeeping')),
    pair('inspected', 'occupied', t('Occupied, clean & inspected', 'housekeeping')),
    ...(disableOutOfServiceCleaning
      ? [pair('out_of_service', 'out_of_service', t('Out of service', 'housekeeping'))]
      : [
          pair('out_of_service', 'vacant', t('Vacant & Out of service', 'housekeeping')),
          pair('out_of_service', 'occupied', t('Occupied & Out of service', 'housekeeping')),
        ]),
    ...(disableOutOfOrderCleaning
      ? [pair('out_of_order', 'out_of_order', t('Out of order', 'housekeeping'))]
      : [
          pair('out_of_order', 'vacant', t('Vacant & Out of order', 'housekeeping')),
          pair('out_of_order', 'occupied', t('Occupied & Out of order', 'housekeeping')),
        ]),
  ]
}

export function getAvailableHousekeepingStati(owner: SetupOwner): HousekeepingStatus[] {
  // The set merges the rows for vacant and occupied and keeps their order, so "dirty" comes out
  // once and first.
  const statuses = new Set(pairsOf(owner).map(({ housekeepingStatus }) => housekeepingStatus))
  // A status that would be shown as another is dropped: without inspection "inspected" turns into
  // "clean", which is listed already.
  return [...statuses].filter((status) => shownAs(status, owner) === status)
}

/** "Vacant & dirty"; for a room without statuses, the texts of its flags. */
export function translateWorkUnitStatusToText(room: RoomStatuses, owner: SetupOwner): string {
  const statuses = [shownAs(room.housekeepingStatus, owner), room.frontOfficeStatus ?? '']
  const listed = (values: string[]) =>
    values
      .map((value) => translateWorkUnitStatus(value, owner))
      .filter(Boolean)
      .join(', ')
  // "is_shared,dnd,has_arrival" gives "Shared, Arrival", as "dnd" has no text.
  if (!statuses.some(Boolean)) return listed(roomFlagsOf(room))

  // A closing status in either field outweighs the other field: "dirty" with "out_of_order" reads
  // "Out of order". If the fields name one each, out of service wins.
  const closed = ['out_of_service', 'out_of_order'].find((status) => statuses.includes(status))
  if (closed) return translateWorkUnitStatus(closed, owner)
  const [housekeeping, frontOffice] = statuses
  const row = pairsOf(owner).find(
    (row) => row.housekeepingStatus === housekeeping && row.frontOfficeStatus === frontOffice,
  )
  // "dirty" with "fo_state_unknown" has no row, so the known half is worded alone as "Dirty".
  return row?.text ?? listed(statuses)
}
