import { qvFinishSetup, type SetupOwner } from '@/common/housekeeping/qvFinishSetup'
import type { WorkUnitRecord } from '../works/workRecords'
import { ownRules } from './ownRules'
import { seriesOf } from './statusSeries'
import {
  countersOfUnit,
  countersOfWork,
  type CountedWork,
  type Counter,
  type StatisticRules,
} from './statusStats'

/** A figure of a chart, so that a list can hold exactly what it counts. */
export interface Figure {
  /** "room" and "commonArea", or the type of the routine whose work is counted. */
  of: string
  counters: readonly string[]
  isServersCount: boolean
}

export const countsUnits = ({ of }: Figure): boolean => of === 'room' || of === 'commonArea'

/** As an address names it. */
export const figureText = (of: string, counters: readonly Counter[], isServersCount = false): string =>
  [of, counters.join(), ...(isServersCount ? ['server'] : [])].join(':')

export function figureIn(text: string | undefined): Figure | undefined {
  const [of, counters, by] = text?.split(':') ?? []
  return of && counters ? { of, counters: counters.split(','), isServersCount: by === 'server' } : undefined
}

/** Pickups always count apart: a figure that takes them for dirty names both counters. */
const rulesOf = ({ of, isServersCount }: Figure, owner: SetupOwner): StatisticRules => ({
  ...ownRules(owner),
  routineType: of,
  splitDirtyPickup: true,
  isServersCount,
})

/** What its chart calls it. */
export function figureLabel(figure: Figure, owner: SetupOwner): string {
  const [counter = ''] = figure.counters
  const rules = {
    ...rulesOf(figure, owner),
    ...(countsUnits(figure) && { routineType: 'housekeeping' }),
    splitOccupiedVacant: /^(vacant|occupied)_/.test(counter),
  }
  return seriesOf({ [counter]: 1 }, rules, owner)[0]?.label ?? ''
}

/** Whether the figure counts this work, or this unit by itself. */
export function isCounted(
  item: CountedWork | { workUnit: WorkUnitRecord },
  figure: Figure,
  owner: SetupOwner,
): boolean {
  const rules = rulesOf(figure, owner)
  const isWork = 'routineID' in item
  if (isWork === countsUnits(figure)) return false
  if (!isWork && item.workUnit.roomType !== figure.of) return false
  const counters = isWork
    ? countersOfWork(item, qvFinishSetup.routineOf(owner, item.routineID)?.type, rules)
    : countersOfUnit(item.workUnit, rules)
  return counters.some((counter) => figure.counters.includes(counter))
}
