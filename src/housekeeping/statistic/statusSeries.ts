import type { Palette } from '@/common/housekeeping/status/palette'
import { translateWorkUnitStatus } from '@/common/housekeeping/status/roomStatusTexts'
import { translateWorkStatusToText } from '@/common/housekeeping/status/workStatusTexts'
import { t } from '@/i18n/lang'
import type { Occupancy, StatisticRules, StatusCounter, StatusStatsRecord } from './statusStats'

export interface StatusSeriesRecord {
  value: number
  label: string
  color: string
  /** The statuses that a tap on the series filters by. */
  workStatus: string[]
  workUnitStatus: string[]
  frontOfficeStatus: Occupancy[]
  fillThePattern?: boolean
  /** It counts inspections too, so a tap filters by the room's status. */
  includeInspData?: boolean
}

/** What one counter is shown as: whole, or as a vacant and an occupied series. */
interface Stage extends Pick<
  StatusSeriesRecord,
  'label' | 'workStatus' | 'workUnitStatus' | 'includeInspData'
> {
  counter: StatusCounter
  colorKey: string
  splitLabels: Record<Occupancy, string>
}

const OCCUPANCIES: Occupancy[] = ['vacant', 'occupied']
/** Whatever has no counter of its own is counted as still to do, so a tap has to list it too. */
const TO_DO = ['open', 'in_progress', 'paused', 'delay', 'no_cleaning', 'inactive']

export const statusText = (workStatus: string, routineType = 'housekeeping'): string =>
  translateWorkStatusToText({ workStatus, routineType })

const apart = (text: string) => ({
  vacant: `${t('Vacant', 'housekeeping')} & ${text}`,
  occupied: `${t('Occupied', 'housekeeping')} & ${text}`,
})

/** A stage that stands for one work status, and is named and coloured as that. */
function stageOf(
  counter: StatusCounter,
  status: string,
  workUnitStatus: string[],
  routineType?: string,
): Stage {
  const label = statusText(status, routineType)
  return { counter, label, splitLabels: apart(label), colorKey: status, workStatus: [status], workUnitStatus }
}

function roomStageOf(counter: StatusCounter, status: string, roomStatus: string): Stage {
  return {
    ...stageOf(counter, status, [roomStatus]),
    splitLabels: apart(translateWorkUnitStatus(roomStatus)),
  }
}

/** From not begun to finished. */
function progressOf({ routineType, isInspectionEnabled, splitDirtyPickup }: StatisticRules): Stage[] {
  const dirty: Stage = {
    ...roomStageOf('dirty', 'open', 'dirty'),
    label: `${statusText('open')} / ${statusText('in_progress', 'generic')}`,
    workStatus: [...TO_DO, ...(splitDirtyPickup ? [] : ['rework']), 'waiting'],
    workUnitStatus: ['dirty', ...(splitDirtyPickup ? [] : ['pickup']), 'qv_state_unknown'],
  }
  const clean: Stage = {
    ...roomStageOf('clean', 'inspection_pending', 'clean'),
    colorKey: isInspectionEnabled ? 'inspection_pending' : 'done',
    includeInspData: true,
  }
  const inspected = roomStageOf('cleanInspected', 'done', 'inspected')
  if (routineType === 'housekeeping') return [dirty, clean, inspected]

  const waiting = stageOf('waiting', 'waiting', [], routineType)
  const open = { ...dirty, workStatus: [...TO_DO, 'rework'] }
  if (routineType === 'inspection') {
    const text = statusText('open', routineType)
    const label = `${text} / ${statusText('in_progress', routineType)}`
    return [waiting, { ...open, label, splitLabels: apart(text) }, inspected]
  }

  return [
    {
      ...waiting,
      label: t('Waiting', 'housekeeping'),
      splitLabels: {
        vacant: t('Vacant & Waiting', 'housekeeping'),
        occupied: t('Occupied & Waiting', 'housekeeping'),
      },
    },
    {
      ...open,
      label: t('Open / in progress', 'housekeeping'),
      splitLabels: {
        vacant: t('Vacant & Open', 'housekeeping'),
        occupied: t('Occupied & Open', 'housekeeping'),
      },
    },
    {
      ...(isInspectionEnabled ? inspected : clean),
      // Such work leaves the room's status alone, so only its own status tells that it is done.
      workStatus: ['done'],
      includeInspData: false,
      label: t('Done', 'housekeeping'),
      splitLabels: {
        vacant: t('Vacant & done', 'housekeeping'),
        occupied: t('Occupied & done', 'housekeeping'),
      },
    },
  ]
}

/** The series that have something to show. */
export function seriesOf(
  stats: StatusStatsRecord,
  rules: StatisticRules,
  colors: Palette,
): StatusSeriesRecord[] {
  const loneInspections: Partial<Record<StatusCounter, number>> = {
    clean: stats.statusCount_clean_Insp,
    cleanInspected: stats.statusCount_cleanInspected_Insp,
  }

  function show({ counter, colorKey, splitLabels, includeInspData, ...stage }: Stage): StatusSeriesRecord[] {
    const common = { ...stage, color: colors[colorKey] ?? '' }
    if (!rules.splitOccupiedVacant) {
      const value = (stats[`statusCount_${counter}`] ?? 0) + (loneInspections[counter] ?? 0)
      return [{ ...common, value, includeInspData, frontOfficeStatus: OCCUPANCIES }]
    }
    return OCCUPANCIES.map((occupancy) => ({
      ...common,
      value: stats[`${occupancy}_statusCount_${counter}`] ?? 0,
      label: splitLabels[occupancy],
      frontOfficeStatus: [occupancy],
      fillThePattern: occupancy === 'occupied',
    }))
  }

  const closed = (status: string, value = 0): StatusSeriesRecord => ({
    value,
    label: translateWorkUnitStatus(status),
    color: colors[status] ?? '',
    workStatus: [],
    workUnitStatus: [status],
    frontOfficeStatus: OCCUPANCIES,
  })

  const stages = [
    stageOf('unassigned', 'unassigned', []),
    ...progressOf(rules),
    stageOf('pickup', 'rework', ['pickup']),
    stageOf('failed', 'failed', ['failed']),
  ]
  return [
    ...stages.flatMap(show),
    closed('out_of_order', stats.outOfOrder),
    closed('out_of_service', stats.outOfService),
  ].filter(({ value }) => value > 0)
}
