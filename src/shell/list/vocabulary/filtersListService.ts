import { t } from '@/i18n/lang'
import type { FilterOption } from '../bar/barConfig'

/** The choices of the owner filter, `filter`, in the lists of tasks and their kin. */
export const filtersListService = {
  /** A member who is an outside member in every zub is not offered "All". */
  getFiltersList(withoutAll = false): FilterOption[] {
    const options = [
      { value: 'my', label: t('Mine', 'tasks') },
      { value: 'byMe', label: t('By me', 'tasks') },
      { value: 'forMe', label: t('For me', 'tasks') },
      { value: 'unpublished', label: t('Unpublished', 'tasks') },
      { value: 'observed', label: t('Observed', 'tasks') },
    ]
    return withoutAll ? options : [...options, { value: 'all', label: t('All', 'header') }]
  },

  /** The choices once a member or group of that name is picked. */
  getUserFiltersList: (name: string): FilterOption[] => [
    { value: 'my', label: t('All', 'header'), isImplied: true },
    { value: 'byMe', label: t('By %name', 'tasks', { '%name': name }) },
    { value: 'forMe', label: t('For %name', 'tasks', { '%name': name }) },
  ],
}
