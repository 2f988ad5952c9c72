import type { Component } from 'vue'
import { lazily } from './contract/lazily'
import type { StatisticProps } from './contract/statisticInputs'

type Loader = () => Promise<{ default: Component<StatisticProps> }>

/**
 * The statistic modules by the name under which boards store them. Each is loaded when a board first shows it; a new
 * one is one row here.
 */
const loaders: Record<string, Loader> = {
  'tm-states-statistic-module': () => import('./states/StatesStatistic.vue'),
  'create-done-statistic-module': () => import('./createDone/CreateDoneStatistic.vue'),
  'type-count-statistic-module': () => import('./typeCount/TypeCountStatistic.vue'),
  'priority-count-statistic-module': () => import('./priority/PriorityCountStatistic.vue'),
  'done-time-statistic-module': () => import('./doneTime/DoneTimeStatistic.vue'),
  'create-hours-statistic-module': () => import('./hours/CreateHoursStatistic.vue'),
  'housekeeping-work-statistic-module': () => import('./housekeeping/WorkStatistic.vue'),
  'housekeeping-work-time-statistic-module': () => import('./housekeeping/WorkTimeStatistic.vue'),
}

const components = new Map(Object.entries(loaders).map(([name, load]) => [name, lazily(load)] as const))

const COMPARE = 'compare_'

/** The module itself, whether it is drawn for one period or compared with another. */
export const findStatistic = (name: string) => components.get(name.replace(COMPARE, ''))

export const comparesPeriods = (name: string): boolean => name.startsWith(COMPARE)
