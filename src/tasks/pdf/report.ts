import { shallowRef } from 'vue'

/** What the scheduling dialog starts out with. A list's report management gives only the zub and its time zone. */
export interface ReportPresetRecord {
  reportType?: string
  meta?: { filters: Record<string, unknown> }
  zubID?: number
  timezone?: string
}

type Scheduler = (preset: ReportPresetRecord) => void

const scheduler = shallowRef<Scheduler>()

/** The port to the scheduling of reports. Nothing offers scheduling until it is filled. */
export const report = {
  setScheduler: (open: Scheduler): void => {
    scheduler.value = open
  },
  isAvailable: (): boolean => scheduler.value !== undefined,
  open: (preset: ReportPresetRecord): void => scheduler.value?.(preset),
}
