import type { Component } from 'vue'
import type { StatisticProps } from './contract/statisticInputs'
import CreateDoneStatistic from './createDone/CreateDoneStatistic.vue'
import DoneTimeStatistic from './doneTime/DoneTimeStatistic.vue'
import CreateHoursStatistic from './hours/CreateHoursStatistic.vue'
import WorkStatistic from './housekeeping/WorkStatistic.vue'
import WorkTimeStatistic from './housekeeping/WorkTimeStatistic.vue'
import PriorityCountStatistic from './priority/PriorityCountStatistic.vue'
import StatesStatistic from './states/StatesStatistic.vue'
import TypeCountStatistic from './typeCount/TypeCountStatistic.vue'

/** The statistic modules by the name under which boards store them. A new one is one row here. */
const components = new Map<string, Component<StatisticProps>>([
  ['tm-states-statistic-module', StatesStatistic],
  ['create-done-statistic-module', CreateDoneStatistic],
  ['type-count-statistic-module', TypeCountStatistic],
  ['priority-count-statistic-module', PriorityCountStatistic],
  ['done-time-statistic-module', DoneTimeStatistic],
  ['create-hours-statistic-module', CreateHoursStatistic],
  ['housekeeping-work-statistic-module', WorkStatistic],
  ['housekeeping-work-time-statistic-module', WorkTimeStatistic],
])

const COMPARE = 'compare_'

/** The module itself, whether it is drawn for one period or compared with another. */
export const findStatistic = (name: string) => components.get(name.replace(COMPARE, ''))

export const comparesPeriods = (name: string): boolean => name.startsWith(COMPARE)
