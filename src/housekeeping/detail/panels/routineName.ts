import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { t } from '@/i18n/lang'
import type { WorkGroupRecord } from '../../works/workRecords'

export function routineNameOf(work: WorkGroupRecord): string {
  return qvFinishSetup.getRoutineByID(work.routineID)?.name ?? work.workTypeText ?? t('Work', 'housekeeping')
}
