/*
 * Converts work as the server sends it into the records that the app uses. `toWorkGroup` is the
 * entry point: it reads the reservations first, because the entries refer to them, then the unit,
 * entries, status changes and tasks, and calls itself for the previous and the follow-up work. The
 * converters spread the wire object first and then overwrite the fields that need another form, so
 * the order within those literals matters.
 */
import { toDay } from '@/common/housekeeping/day'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { getDateFromText } from '@/lib/dates/stamps'
import {
  filled,
  readEach,
  toList,
  toNumber,
  type WireList,
  type WireNumber,
  type WireRecord,
} from '@/lib/wire'
import type {
  PpmTaskRecord,
  ReservationRecord,
  WorkEntryRecord,
  WorkGroupRecord,
  WorkLabelRecord,
  WorkStatusChangeRecord,
  WorkUnitRecord,
} from './workRecords'

/**
 * The names of the fields that hold a plain number. `-?` keeps undefined out of the resulting
 * union where a shape has optional fields.
 */
type NumberField<Shape> = { [Key in keyof Shape]-?: Shape[Key] extends number ? Key : never }[keyof Shape]

/** `Shape` as it is sent: numbers may be texts or missing, and the `Nested` fields have wire forms of their own. */
type Wire<Shape, Nested = object> = Omit<Shape, NumberField<Shape> | keyof Nested> &
  Partial<Record<NumberField<Shape>, WireNumber | null> & Nested>

type WireReservation = Wire<ReservationRecord>

export type WireWorkUnit = Wire<
  WorkUnitRecord,
  { asset: WireRecord<Wire<{ ID: number; locationID: number }>> }
>
export type WireStatusChange = Wire<WorkStatusChangeRecord>

export type WireWorkEntry = Wire<
  WorkEntryRecord,
  {
    workSettingLabels: WireList<Wire<{ labelID: number; settingID: number }>>
    workLabels: WireList<Wire<WorkLabelRecord>>
    /** The record itself, or its key in the work's `reservations`. */
    fromUnitStatus: WireReservation | WireNumber | null
  }
>

type WireTask = Wire<PpmTaskRecord, { recipients: WireList<Wire<PpmTaskRecord['recipients'][number]>> }>

/**
 * The fields of a work whose elements have wire forms of their own. `Wire` takes them out of the
 * record's shape and puts these in, all optional.
 */
interface WireWorkParts {
  flags: WireList<string>
  conditions: WireList<string>
  works: WireList<WireWorkEntry>
  reservations: WireList<WireReservation>
  statusChanges: WireList<WireStatusChange>
  tasks: WireList<WireTask>
}

/**
 * `itemType` and `basicSettingsType` are left out because `toWorkGroup` sets them itself. The unit
 * and the two linked works are declared anew below, as they may be null and are in wire form
 * themselves.
 */
export interface WireWorkGroup extends Wire<
  Omit<WorkGroupRecord, 'itemType' | 'basicSettingsType' | 'workUnit' | 'previousWork' | 'followUpWork'>,
  WireWorkParts
> {
  workUnit?: WireWorkUnit | null
  previousWork?: WireWorkGroup | null
  followUpWork?: WireWorkGroup | null
}

export function toWorkUnit(wire: WireWorkUnit): WorkUnitRecord {
  // Without a filled asset the field becomes undefined, so that a check such as
  // `unit.asset?.locationID` finds nothing instead of an ID made from nothing.
  const asset = filled(wire.asset)
  return {
    ...wire,
    ID: toNumber(wire.ID),
    objID: toNumber(wire.objID),
    sectionID: toNumber(wire.sectionID),
    asset: asset ? { ...asset, ID: toNumber(asset.ID), locationID: toNumber(asset.locationID) } : undefined,
  }
}

/** Stands in for a unit that an answer leaves out, so that the work itself still shows. */
const UNNAMED_UNIT: WorkUnitRecord = { ID: 0, type: 'location', objID: 0, roomType: 'room', sectionID: 0 }

/**
 * The sort in `toWorkGroup` and the grid in `timelineOf` calculate with `createTime`, so it must
 * be a number by then.
 */
export function toStatusChange(wire: WireStatusChange): WorkStatusChangeRecord {
  return {
    ...wire,
    createTime: toNumber(wire.createTime),
    userID: toNumber(wire.userID),
    itemID: toNumber(wire.itemID),
    assignedUserID: toNumber(wire.assignedUserID),
    unitID: toNumber(wire.unitID),
    flags: toList(wire.flags),
  }
}

function toWorkEntry(wire: WireWorkEntry, reservations: ReservationRecord[]): WorkEntryRecord {
  // Either a whole reservation or a key. The truth check is needed besides `typeof`, which gives
  // "object" for null too. A key such as "12" is compared as the number 12 with the reservations
  // already converted; if none has that ID, the entry has no reservation.
  const from = wire.fromUnitStatus
  return {
    ...wire,
    ID: toNumber(wire.ID),
    zubID: toNumber(wire.zubID),
    routineID: toNumber(wire.routineID),
    fromSetting: toNumber(wire.fromSetting),
    initID: toNumber(wire.initID),
    workSettingLabels: readEach(wire.workSettingLabels, ({ labelID, settingID }) => ({
      labelID: toNumber(labelID),
      settingID: toNumber(settingID),
    })),
    workLabels: readEach(wire.workLabels, (label) => ({ ...label, labelID: toNumber(label.labelID) })),
    fromUnitStatus:
      from && typeof from === 'object'
        ? { ...from, ID: toNumber(from.ID) }
        : reservations.find(({ ID }) => ID === toNumber(from)),
  }
}

/**
 * Takes a pair from `Object.entries`. A task sent under the key "31" without an ID of its own gets
 * the ID 31; its own ID wins where there is one.
 */
function toTask([key, wire]: [key: string, wire: WireTask]): PpmTaskRecord {
  return {
    ...wire,
    ID: toNumber(wire.ID ?? key),
    superSettingGroupID: toNumber(wire.superSettingGroupID),
    recipients: readEach(wire.recipients, (recipient) => ({ ...recipient, ID: toNumber(recipient.ID) })),
  }
}

/** The hotel's calendar day as this phone's. The seconds alone may name the day before where the zones differ. */
function dayIn({ date, day }: WireWorkGroup): number {
  // The date text wins, so "10.03.2026" stays 10 March on this device whatever its zone. The sent
  // `day` is used only if the text yields no date.
  const named = getDateFromText(date)
  return named ? toDay(named) : toNumber(day)
}

/**
 * `type` is not read from the answer: the caller gives it, and it is handed on to the linked works
 * so that they go by the same set-up.
 */
export function toWorkGroup(wire: WireWorkGroup, type: BasicSettingsType = 'housekeeping'): WorkGroupRecord {
  // The key becomes the ID, replacing any in the record itself, because `fromUnitStatus` refers to
  // a reservation by that key.
  const reservations = Object.entries<WireReservation>(wire.reservations ?? {}).map(([key, reservation]) => ({
    ...reservation,
    ID: toNumber(key),
  }))
  // `flags` stays undefined when not sent. `unitID` falls back on the ID of the unit that came
  // along. Works without a unit share the one `UNNAMED_UNIT` object, so a change to it would show
  // in all of them. A linked work without an ID is left out, which also ends the recursion. The
  // status changes are sorted by time here, since code such as the timeline's walk relies on
  // oldest first.
  return {
    ...wire,
    ID: toNumber(wire.ID),
    itemType: 'qvWorkGroup',
    zubID: toNumber(wire.zubID),
    basicSettingsType: type,
    userID: toNumber(wire.userID),
    routineID: toNumber(wire.routineID),
    day: dayIn(wire),
    flags: wire.flags ? toList(wire.flags) : undefined,
    timeRemaining: toNumber(wire.timeRemaining),
    unitID: toNumber(wire.unitID ?? wire.workUnit?.ID),
    workUnit: wire.workUnit ? toWorkUnit(wire.workUnit) : UNNAMED_UNIT,
    conditions: toList(wire.conditions),
    works: readEach(wire.works, (entry) => toWorkEntry(entry, reservations)),
    reservations,
    previousWorkID: toNumber(wire.previousWorkID),
    previousWork: wire.previousWork?.ID ? toWorkGroup(wire.previousWork, type) : undefined,
    followUpWork: wire.followUpWork?.ID ? toWorkGroup(wire.followUpWork, type) : undefined,
    reassignToID: toNumber(wire.reassignToID),
    credits: toNumber(wire.credits),
    statusChanges: readEach(wire.statusChanges, toStatusChange).sort((a, b) => a.createTime - b.createTime),
    createTime: toNumber(wire.createTime),
    timeFirstStart: toNumber(wire.timeFirstStart),
    timeLastFinish: toNumber(wire.timeLastFinish),
    commentCount: toNumber(wire.commentCount),
    previousReadTime: toNumber(wire.previousReadTime),
    attachementPoolID: toNumber(wire.attachementPoolID),
    attachements: wire.attachements && toList(wire.attachements),
    tasks: readEach(Object.entries<WireTask>(wire.tasks ?? {}), toTask),
    primaryTaskID: toNumber(wire.primaryTaskID),
  }
}
