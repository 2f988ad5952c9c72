import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import type { BasicSettings } from '@/common/housekeeping/setup/setupState'
import { toNumber } from '@/lib/wire'
import { etaToString } from '../wording'
import type { WorkGroupRecord } from '../works/workRecords'

/** The traces and notes about guests who stay or arrive. Those of a guest who leaves no longer matter. */
export function guestInfosOf(
  { works }: WorkGroupRecord,
  { hideTraces, hideGuestNotes }: BasicSettings,
): string[] {
  const infos = works
    .filter(({ condition }) => condition !== 'checkout')
    .flatMap(({ fromUnitStatus }) => {
      const { text, guestNotes } = fromUnitStatus?.custom ?? {}
      return [(!hideTraces && text) || [], (!hideGuestNotes && guestNotes) || []].flat()
    })
  return [...new Set(infos)]
}

/** The hours that an early arrival or a late departure stands for; else "". */
export function timeWindowOf({ options }: LabelRecord): string {
  const ends = toNumber(options.etaStart)
    ? [options.etaStart, options.etaEnd]
    : [options.etdStart, options.etdEnd]
  const minutes = ends.map(toNumber)
  return minutes.every(Boolean) ? minutes.map(etaToString).join('–') : ''
}
