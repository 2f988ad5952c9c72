/*
 * Turns counters into the series of a chart, each with a value, a label, a colour and the counters
 * behind it. progressOf() picks the stages for the routine type, and seriesOf() puts unassigned
 * before them and pickup, failed and the closures after. Each stage then becomes one series, or a
 * vacant and an occupied one. A series names the same counters that were summed for its value, so
 * a list made from them can match the number.
 */
import { qvFinishSetup, type SetupOwner } from '@/common/housekeeping/qvFinishSetup'
import { translateWorkUnitStatus } from '@/common/housekeeping/status/roomStatusTexts'
import { translateWorkStatusToText } from '@/common/housekeeping/status/workStatusTexts'
import { t } from '@/i18n/lang'
import type { Counter, Occupancy, StatisticRules, StatusCounter, StatusStatsRecord } from './statusStats'

export interface StatusSeriesRecord {
  value: number
  label: string
  color: string
  /** Those that make up its value. A tap lists what they have counted. */
  counters: Counter[]
  /**
   * Set only where the chart is split by occupancy: true for occupied, false for vacant.
   */
  fillThePattern?: boolean
}

/** What some counters are shown as: whole, or as a vacant and an occupied series. */
interface Stage {
  /** The first gives the stage its place in the chart. */
  counters: [StatusCounter, ...StatusCounter[]]
  label: string
  /**
   * Looked up in the owner's colours. A key without a colour leaves the series' colour empty.
   */
  colorKey: string
  /**
   * Replaces label where the chart is split by occupancy.
   */
  splitLabels: Record<Occupancy, string>
}

/**
 * Gives the order of a split stage, vacant first.
 */
const OCCUPANCIES: Occupancy[] = ['vacant', 'occupied']

export const statusText = (owner: SetupOwner, workStatus: string, routineType = 'housekeeping'): string =>
  translateWorkStatusToText({ workStatus, routineType }, owner)

/**
 * "Clean" becomes "Vacant & Clean" and "Occupied & Clean".
 */
const apart = (text: string) => ({
  vacant: `${t('Vacant', 'housekeeping')} & ${text}`,
  occupied: `${t('Occupied', 'housekeeping')} & ${text}`,
})

/** A stage that stands for one work status, and is named and coloured as that. */
function stageOf(owner: SetupOwner, counter: StatusCounter, status: string, routineType?: string): Stage {
  const label = statusText(owner, status, routineType)
  return { counters: [counter], label, splitLabels: apart(label), colorKey: status }
}

/**
 * The whole stage is named by the work status and the split one by the room status, so the same
 * counter can read "Cleaning done" in one chart and "Vacant & Clean" in another.
 */
function roomStageOf(owner: SetupOwner, counter: StatusCounter, status: string, roomStatus: string): Stage {
  const splitLabels = apart(translateWorkUnitStatus(roomStatus, owner))
  return { ...stageOf(owner, counter, status), splitLabels }
}

/** From not begun to finished. */
function progressOf(
  owner: SetupOwner,
  { routineType, isInspectionEnabled, splitDirtyPickup }: StatisticRules,
): Stage[] {
  // Pickups are summed in here unless they are split off. In that case seriesOf() adds a stage for
  // them, so they show up once either way.
  const dirty: Stage = {
    ...roomStageOf(owner, 'dirty', 'open', 'dirty'),
    counters: splitDirtyPickup ? ['dirty'] : ['dirty', 'pickup'],
    label: `${statusText(owner, 'open')} / ${statusText(owner, 'in_progress', 'generic')}`,
  }
  const clean = roomStageOf(owner, 'clean', 'inspection_pending', 'clean')
  const inspected = roomStageOf(owner, 'cleanInspected', 'done', 'inspected')
  // Without inspection both finished counters share one stage in the colour of "done", so a
  // cleanInspected count still shows.
  const finished: Stage[] = isInspectionEnabled
    ? [clean, inspected]
    : [{ ...clean, counters: ['clean', 'cleanInspected'], colorKey: 'done' }]
  if (routineType === 'housekeeping') return [dirty, ...finished]

  const waiting = stageOf(owner, 'waiting', 'waiting', routineType)
  // For an inspection, counterOfWork() gives dirty for whatever is not done, failed or waiting, so
  // the dirty stage is reused here under the inspection's own words.
  if (routineType === 'inspection') {
    const text = statusText(owner, 'open', routineType)
    const label = `${text} / ${statusText(owner, 'in_progress', routineType)}`
    return [waiting, { ...dirty, label, splitLabels: apart(text) }, inspected]
  }

  // The last finished stage is cleanInspected alone with inspection, and the joined clean stage
  // without it. Only that one is shown as "Done".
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
      ...dirty,
      label: t('Open / in progress', 'housekeeping'),
      splitLabels: {
        vacant: t('Vacant & Open', 'housekeeping'),
        occupied: t('Occupied & Open', 'housekeeping'),
      },
    },
    ...finished.slice(-1).map((stage) => ({
      ...stage,
      label: t('Done', 'housekeeping'),
      splitLabels: {
        vacant: t('Vacant & done', 'housekeeping'),
        occupied: t('Occupied & done', 'housekeeping'),
      },
    })),
  ]
}

/** Inspections of rooms that nobody has cleaned count beside the cleanings. */
const withLoneInspections = (counter: StatusCounter): Counter[] =>
  counter === 'clean' || counter === 'cleanInspected'
    ? [`statusCount_${counter}`, `statusCount_${counter}_Insp`]
    : [`statusCount_${counter}`]

/** The series that have something to show. */
export function seriesOf(
  stats: StatusStatsRecord,
  rules: StatisticRules,
  owner: SetupOwner,
): StatusSeriesRecord[] {
  const colors = qvFinishSetup.colorsOf(owner)
  const series = (label: string, colorKey: string, counters: Counter[]): StatusSeriesRecord => ({
    value: counters.reduce((sum, counter) => sum + (stats[counter] ?? 0), 0),
    label,
    color: colors[colorKey] ?? '',
    counters,
  })

  function show({ counters, label, colorKey, splitLabels }: Stage): StatusSeriesRecord[] {
    // Lone inspections have no counters by occupancy, so they are added to the whole series only.
    if (!rules.splitOccupiedVacant) return [series(label, colorKey, counters.flatMap(withLoneInspections))]
    return OCCUPANCIES.map((occupancy) => ({
      ...series(
        splitLabels[occupancy],
        colorKey,
        counters.map((counter) => `${occupancy}_statusCount_${counter}` as const),
      ),
      fillThePattern: occupancy === 'occupied',
    }))
  }

  // The order here is the order in the chart.
  const stages = [
    stageOf(owner, 'unassigned', 'unassigned'),
    ...progressOf(owner, rules),
    ...(rules.splitDirtyPickup ? [stageOf(owner, 'pickup', 'rework')] : []),
    stageOf(owner, 'failed', 'failed'),
  ]
  // Closures have no counters by occupancy and stay whole even in a split chart. The filter runs
  // last, so a stage may lose its vacant series and keep the occupied one.
  return [
    ...stages.flatMap(show),
    series(translateWorkUnitStatus('out_of_order', owner), 'out_of_order', ['outOfOrder']),
    series(translateWorkUnitStatus('out_of_service', owner), 'out_of_service', ['outOfService']),
  ].filter(({ value }) => value > 0)
}
