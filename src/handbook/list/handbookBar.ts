/*
 * Supplies the sort orders and filter fields that the handbook list puts into its bar. Both are
 * functions, so that each call looks the labels up afresh; useHandbooksCtrl calls them inside its
 * computed bar.
 */
import { t } from '@/i18n/lang'
import type { FilterField, SortOption } from '@/shell/list/bar/barConfig'

export const handbookSorts = (): SortOption[] => [
  { value: 'alphabetically', label: t('sort_alphabetically', 'handbook') },
  { value: 'alphabeticallyDesc', label: t('sort_alphabeticallyDesc', 'handbook') },
  { value: 'createTimeDesc', label: t('sort_createTimeDesc', 'handbook') },
  { value: 'createTimeAsc', label: t('sort_createTimeAsc', 'handbook') },
]

/**
 * The first option of `filter` has no value: the controller takes an empty `filter` for an
 * unfiltered list. `categoriesFirst` is also the list's default for `sortFirst`.
 */
export const handbookFilters = (): FilterField[] => [
  {
    kind: 'choice',
    key: 'filter',
    label: t('Articles', 'home'),
    options: [
      { label: t('filter_all', 'handbook') },
      { value: 'reviewOnly', label: t('filter_reviewOnly', 'handbook') },
    ],
  },
  {
    kind: 'choice',
    key: 'sortFirst',
    label: t('Sort', 'home'),
    options: [
      { value: 'categoriesFirst', label: t('sort_categoriesFirst', 'handbook') },
      { value: 'articlesFirst', label: t('sort_articlesFirst', 'handbook') },
      { value: 'ReviewArticlesFirst', label: t('sort_ReviewArticlesFirst', 'handbook') },
    ],
  },
]
