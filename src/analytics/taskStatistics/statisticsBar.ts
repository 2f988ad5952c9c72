import { t } from '@/i18n/lang'
import type { BarConfig, ChoiceField } from '@/shell/list/bar/barConfig'
import { periodField } from '../filters/periodField'
import { COMPARED_PERIOD, MAIN_PERIOD } from '../filters/periodFilters'
import type { TaskStatistics } from './useTaskStatistics'

/** What the statistics of a list offer in their filter sheet. */
export function statisticsBar({ statsZubs, isCompared }: TaskStatistics): BarConfig {
  // The first zub is the default, so its option removes the filter.
  const zubField = (label: string, key: string): ChoiceField | false =>
    statsZubs.length > 1 && {
      kind: 'choice',
      key,
      label,
      options: statsZubs.map(({ ID, name }, index) => ({
        label: name,
        value: index ? String(ID) : undefined,
      })),
    }

  return {
    filters: [
      zubField(t('Property', 'statistic'), 'zubID'),
      periodField(t('Time span', 'statistic'), MAIN_PERIOD),
      { kind: 'flag', key: 'compareMode', label: t('Compare', 'statistic') },
      isCompared && zubField(t('Compared property', 'statistic'), 'zubIDCompare'),
      isCompared && periodField(t('Compared time span', 'statistic'), COMPARED_PERIOD),
    ],
  }
}
