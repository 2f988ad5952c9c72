import { shallowRef } from 'vue'
import type { DialogHandle } from '@/ui/dialogs/dialogs'

/** What the schedule form starts out with. */
export interface ReportPresetRecord {
  reportName?: string
  /** Missing only where a schedule is edited. */
  reportType?: string
  /** The area's own content of the report. */
  meta?: { filters: Record<string, unknown>; reportFields?: unknown }
  zubID?: number
  timezone?: string
  /** The schedule to edit. */
  reportID?: number
  /** "repair", "guest", a task tool's key or "task", for a report of that area's figures; and its long name. */
  areaType?: string
  areaTypeLong?: string
  /** A housekeeping report, whose content the form leaves alone. */
  isHskReport?: boolean
}

/** Opens the schedule form, whose result is the answer to the save. */
type Scheduler = (preset: ReportPresetRecord) => DialogHandle<object>

const scheduler = shallowRef<Scheduler>()

/** The port to the scheduling of reports. Nothing offers scheduling until it is filled. */
export const report = {
  setScheduler: (open: Scheduler): void => {
    scheduler.value = open
  },
  isAvailable: (): boolean => scheduler.value !== undefined,
  open: (preset: ReportPresetRecord): DialogHandle<object> | undefined => scheduler.value?.(preset),
}
