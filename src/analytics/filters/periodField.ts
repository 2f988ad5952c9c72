import { t } from '@/i18n/lang'
import type { CustomField } from '@/shell/list/bar/barConfig'
import { periodText } from '../period/period'
import { presetChoices } from '../period/presets'
import PeriodChoice from './PeriodChoice.vue'
import { periodIn, type PeriodKeys } from './periodFilters'

export const periodField = (label: string, keys: PeriodKeys): CustomField => ({
  kind: 'custom',
  keys: Object.values(keys),
  label,
  component: PeriodChoice,
  props: { keys },
  describe: (filters) =>
    filters[keys.preset] === 'custom'
      ? periodText(periodIn(filters, keys)) || t('Custom', 'statistic')
      : presetChoices().find(({ value }) => value === filters[keys.preset])?.label,
})
