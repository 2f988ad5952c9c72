/*
 * Turns the current state of the analytics controller into the fields of the filter sheet. The
 * chosen tool decides first how many fields there are, then the view and the flags decide which of
 * the full set stay. Fields that do not apply stand in the list as `false`.
 */
import type { Component } from 'vue'
import { t } from '@/i18n/lang'
import { toFlag } from '@/lib/wire'
import type { BarConfig, ChoiceField, CustomField } from '@/shell/list/bar/barConfig'
import { lazyPart } from '@/ui/lazy/lazyPart'
import { findArea } from '../clusters/areas'
import { periodField } from '../filters/periodField'
import { COMPARED_PERIOD, MAIN_PERIOD } from '../filters/periodFilters'
import { REPORTS } from './tools'
import type { AnalyticsCtrl } from './useAnalyticsCtrl'

const AreaChoice = lazyPart<Component>(() => import('./AreaChoice.vue'))

/** What the analytics screen offers in its filter sheet. */
export function analyticsBar(ctrl: AnalyticsCtrl): BarConfig {
  // Destructuring reads the refs behind `ctrl` once, so the result is a snapshot: it has to be
  // built again when they change.
  const { areas, area, areaCompare, isBenchmark, host, tool, scope, defaultZubs } = ctrl

  /** What only a benchmark has goes with it. */
  const also = {
    areaCompare: undefined,
    areaCompareKind: undefined,
    zubIDCompare: undefined,
    avgPerZub: undefined,
  }
  // The benchmark is the one option without `also`, so choosing it leaves the comparison's
  // parameters alone.
  const view: ChoiceField = {
    kind: 'choice',
    key: 'view',
    label: t('View', 'statistic'),
    options: [
      { label: t('All', 'tasks'), also },
      { value: 'area', label: t('Clusters', 'statistics'), also },
      { value: 'benchmark', label: t('Benchmark', 'statistic') },
    ],
  }

  // An area takes two parameters. For "areaCompare" these are `areaCompare` and `areaCompareKind`,
  // the same names that `also` clears.
  const areaField = (label: string, parameter: string): CustomField => ({
    kind: 'custom',
    keys: [parameter, `${parameter}Kind`],
    label,
    component: AreaChoice,
    props: { parameter, areas },
    describe: (filters) => findArea(areas, filters, parameter)?.name,
  })

  /** A chart counts a single property, so of several one is chosen. */
  const chartField = (
    label: string,
    key: keyof typeof defaultZubs,
    zubIDs: readonly number[] = [],
  ): ChoiceField | false =>
    tool?.chartType !== undefined &&
    zubIDs.length > 1 && {
      kind: 'choice',
      key,
      label,
      options: zubIDs.map((ID) => ({
        label: scope.zubNames?.[ID] ?? '',
        value: ID === defaultZubs[key] ? undefined : String(ID),
      })),
    }

  const property = areaField(t('Property', 'statistic'), 'area')
  const timeSpan = periodField(t('Time span', 'statistic'), MAIN_PERIOD)
  // Has to come before the next check: the reports have no type either, and would get the property
  // instead of the time span.
  if (tool?.ID === REPORTS) return { filters: [timeSpan] }
  // Members are counted as they are today.
  if (!tool?.type) return { filters: [property] }
  // A comparison is either with another area or with another time span, so `isBenchmark` splits
  // the optional fields in two. In a benchmark of one zub against a cluster of three, a tool with
  // a `chartType` gets the second chart field but not the first.
  return {
    filters: [
      view,
      property,
      chartField(t('Property in the charts', 'statistic'), 'zubID', area?.zubIDs),
      isBenchmark && areaField(t('Compare with', 'statistic'), 'areaCompare'),
      isBenchmark &&
        chartField(t('Compared property in the charts', 'statistic'), 'zubIDCompare', areaCompare?.zubIDs),
      isBenchmark && { kind: 'flag', key: 'avgPerZub', label: t('Average per property', 'statistic') },
      timeSpan,
      !isBenchmark && {
        kind: 'flag',
        key: 'compareMode',
        label: t('Compare with another time span', 'statistic'),
      },
      !isBenchmark &&
        toFlag(host.filters.compareMode) &&
        periodField(t('Compared time span', 'statistic'), COMPARED_PERIOD),
    ],
  }
}
