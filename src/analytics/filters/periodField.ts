/*
 * Describes a period for the filter sheet as a single field, though its value is spread over three
 * parameters.
 */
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
  // Links know more presets than are offered.
  describe(filters) {
    // A "custom" preset is skipped, so that its two days are shown, and the word only if they give
    // no text.
    const preset = presetChoices().find(({ value }) => value !== 'custom' && value === filters[keys.preset])
    return preset?.label ?? (periodText(periodIn(filters, keys)) || t('Custom', 'statistic'))
  },
})
