/*
 * Builds the housekeeping entries of the statistics catalogue, those on progress and those on work
 * time. `moduleTitle` searches the same entries to name a stored module, so their `options` serve
 * both to create one and to recognise it.
 */
import { t } from '@/i18n/lang'
import type { StatisticPreset } from './taskPresets'

const WORK = 'housekeeping-work-statistic-module'
const WORK_TIME = 'housekeeping-work-time-statistic-module'

/**
 * A function, so that `t` runs at each call and not once on import. The two `workUnit` entries
 * differ only in `splitOccupiedVacant`.
 */
export const housekeepingPresets = (): StatisticPreset[] => [
  {
    type: WORK,
    options: { type: 'work', routineType: 'housekeeping', splitOccupiedVacant: false },
    display: t('Housekeeping work progress', 'dashboard'),
  },
  {
    type: WORK,
    options: { type: 'work', routineType: 'inspection', splitOccupiedVacant: false },
    display: t('Inspection work progress', 'dashboard'),
  },
  {
    type: WORK,
    options: { type: 'workUnit', splitOccupiedVacant: false },
    display: t('Room status', 'dashboard'),
  },
  {
    type: WORK,
    options: { type: 'workUnit', splitOccupiedVacant: true },
    display: t('Room status with occupation', 'dashboard'),
  },
  {
    type: WORK_TIME,
    options: { groupBy: 'auto', routineType: 'housekeeping' },
    display: t('Work time - cleaning', 'dashboard'),
  },
  {
    type: WORK_TIME,
    options: { groupBy: 'auto', routineType: 'inspection' },
    display: t('Work time - inspection', 'dashboard'),
  },
]
