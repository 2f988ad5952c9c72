/*
 * Maps each planning operation to one HTTP request and returns what ajax gives back, without
 * checking or converting the answer.
 */
import { ajax } from '@/core/http/ajax'
import { path } from '@/lib/path'

/** The planning of preventive maintenance. */
export const ppmApi = {
  getWorkSchedule: (startDay: string, endDay: string, zubID: number) =>
    ajax('ppm/workSchedule', { params: { startDay, endDay, zubID } }).get(),
  createSettingGroup: (data: object) => ajax('ppm/setting-groups').post(data),
  updateSettingGroup: (ID: number, data: object) => ajax(path`ppm/setting-groups/${ID}`).patch(data),
  deleteSettingGroup: (ID: number) => ajax(path`ppm/setting-groups/${ID}`).delete(),
}
