import type { Component } from 'vue'
import { t } from '@/i18n/lang'
import type { CustomField } from '@/shell/list/bar/barConfig'
import { lazyPart } from '@/ui/lazy/lazyPart'
import { periodText } from '../period/period'
import { presetChoices } from '../period/presets'
import { periodIn, type PeriodKeys } from './periodFilters'

// The screen shows its chip without the date pickers; they load with the filter sheet.
const PeriodChoice = lazyPart<Component>(() => import('./PeriodChoice.vue'))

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
