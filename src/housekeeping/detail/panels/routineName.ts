/*
 * Names a work by its routine in the set-up, else by its type text, else simply as "Work".
 */
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { mark, tKey } from '@/i18n/lang'
import type { WorkGroupRecord } from '../../works/workRecords'

export function routineNameOf(work: WorkGroupRecord): string {
  const name = qvFinishSetup.routineOf(work, work.routineID)?.name ?? work.workTypeText
  return tKey(name ?? mark('Work', 'housekeeping'), 'housekeeping')
}
