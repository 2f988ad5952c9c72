/*
 * Builds the labelled options for an item's priority, finish type, visibility and completion
 * window. Each list is a function, so its labels are translated when it is called, not when the
 * module loads.
 */
import { Eye, Lock } from 'lucide'
import { t, tn } from '@/i18n/lang'
import type { RepeatUnit } from '@/shell/dateInputs/repeatRules'
import type { Choice } from '@/ui/fields/choice'
import { VISIBILITY, type StateOptions } from './formRecord'

export const priorityChoices = (): Choice<string>[] => [
  { value: 'low', label: t('Low', 'tasks') },
  { value: 'normal', label: t('Normal', 'tasks') },
  { value: 'high', label: t('High', 'tasks') },
  { value: 'max', label: t('Maximum', 'tasks') },
]

export const finishTypeChoices = (): Choice<StateOptions['taskType']>[] => [
  { value: 'one', label: t('A single recipient', 'checklist') },
  { value: 'coop', label: t('All recipients together', 'checklist') },
  { value: 'all', label: t('Each recipient', 'checklist') },
]

/**
 * `unset` and `everyone` are left out. The wording of a form has a text of its own for `everyone`.
 */
export const visibilityChoices = (): Choice<number>[] => [
  { value: VISIBILITY.public, label: t('Public', 'tasks'), icon: Eye },
  { value: VISIBILITY.private, label: t('Non public', 'tasks'), icon: Lock },
]

/** Of how long before or after its deadline an item may be completed. */
export const windowUnits = (): RepeatUnit[] => [
  { value: 'hours', text: (count) => tn('Hour', 'Hours', count, 'tasks') },
  { value: 'days', text: (count) => tn('Day', 'Days', count, 'tasks') },
  { value: 'weeks', text: (count) => tn('Week', 'Weeks', count, 'tasks') },
  { value: 'months', text: (count) => tn('Month', 'Months', count, 'tasks') },
]
