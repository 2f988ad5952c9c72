import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import type { BasicSettings, RoutineRecord } from '@/common/housekeeping/setup/setupState'
import type { SettingCondition, WorkStatus } from '@/common/housekeeping/status/statuses'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import type { PpmTaskRecord, ReservationRecord, WorkUnitRecord } from '@/housekeeping/works/workRecords'

export interface DemoRoutine extends RoutineRecord {
  zubID: number
  variant: BasicSettingsType
  group: string
}

export interface DemoLabel extends LabelRecord {
  zubID: number
  variant: BasicSettingsType
}

export interface DemoUnit extends WorkUnitRecord {
  zubID: number
  name: string
  /** The room type or asset group. */
  superSettingGroupID: number
  /** The codes of the smart tags at the place. */
  tagCodes: string[]
  /** The room statuses that were set by hand. */
  statusChanges?: { status: string; userID: number; createTime: number }[]
}

/** The part of a work that serves one condition. */
export interface DemoEntry {
  ID: number
  condition: SettingCondition
  labelIDs: number[]
  reservation?: ReservationRecord
}

export interface DemoChange {
  newStatus: WorkStatus | 'abort'
  createTime: number
  userID: number
  result?: string
}

export interface DemoWork {
  ID: number
  day: number
  routine: DemoRoutine
  unit: DemoUnit
  /** 0 while nobody is assigned. */
  userID: number
  workStatus: WorkStatus
  flags: string[]
  entries: DemoEntry[]
  previous?: DemoWork
  /** Oldest first. */
  changes: DemoChange[]
  observerIDs: number[]
  credits: number
  /** The attachment pool, once there is something in it. */
  poolID?: number
  /** Preventive maintenance only. */
  task?: PpmTaskRecord
}

interface DemoWorkTime {
  userID: number
  type: 'work' | 'pause'
  startTime: number
  endTime: number | null
}

export interface Housekeeping {
  routines: DemoRoutine[]
  labels: DemoLabel[]
  /** By zub ID. */
  settings: Record<number, Record<BasicSettingsType, BasicSettings> | undefined>
  sections: { ID: number; zubID: number; name: string }[]
  units: DemoUnit[]
  works: DemoWork[]
  workTimes: DemoWorkTime[]
}
