import type { IconNode } from 'lucide'
import type { Component } from 'vue'
import type { Tone } from '@/ui/theme/tone'
import type { FilterControls, FilterPatch, Filters } from '../filters/filters'
import type { PeriodForm } from '../filters/period'
import type { SavedFilters } from '../filters/useSavedFilters'
import type { ListStyle } from '../vocabulary/listStyles'

/** What the bar works on: a list controller, or a screen's own filters. */
export interface BarHost extends FilterControls {
  /** The filter that holds the search text, if there is a search. */
  readonly searchKey?: string
  readonly savedFilters?: SavedFilters
  readonly listStyle?: ListStyle
  readonly listStyles?: readonly ListStyle[]
  setListStyle?(style: ListStyle): Promise<void>
}

export interface FilterOption {
  label: string
  /** Nothing for the option that removes the filter. */
  value?: string
  /** Further filters that belong to this option, such as `showDone` for "All states". */
  also?: FilterPatch
  /** It follows from another filter, so it gets no chip of its own. */
  isImplied?: boolean
  /** Only links ask for it, so it is offered only while it is in force. */
  isUnlisted?: boolean
  /** A state's colour, shown as a dot. */
  tone?: Tone
}

/** One of several options. */
export interface ChoiceField {
  kind: 'choice'
  key: string
  label: string
  options: readonly FilterOption[]
}

/** A switch: "1" or "0" if the filter has a default, else "1" or absent. */
export interface FlagField {
  kind: 'flag'
  key: string
  label: string
}

/** The two days `periodStart` and `periodEnd`. */
export interface PeriodField {
  kind: 'period'
  label: string
  form?: PeriodForm
}

/**
 * A filter with a control of its own, such as a member or tree picker. The component is given `label`, `filters`
 * and `props`, and emits `change` with a `FilterPatch`.
 */
export interface CustomField {
  kind: 'custom'
  /** The filters that the control sets. */
  keys: readonly string[]
  label: string
  component: Component
  props?: Record<string, unknown>
  /** The chosen value in words, for its chip. The label stands in while it is not known. */
  describe: (filters: Filters) => string | null | undefined
}

export type FilterField = ChoiceField | FlagField | PeriodField | CustomField

export interface SortOption {
  value: string
  label: string
}

/** A further button of the bar. It offers its entries in a sheet, or runs the only one at once. */
export interface BarMenu {
  label: string
  icon: IconNode
  entries: readonly { label: string; isCurrent?: boolean; run: () => unknown }[]
}

export interface CreateKind {
  /** Handed to `createItem`, such as "WALK". */
  type?: string
  label: string
  icon?: IconNode
  /** Where the member may create this kind. */
  zubs: readonly { ID: number; name: string }[]
}

export interface CreateChoice {
  zubID: number
  type?: string
}

interface CreateMenu {
  kinds: readonly CreateKind[]
  createItem: (zubID: number, type?: string) => unknown
}

/** What a list's bottom bar offers; a button shows when its part is given. Build it in a `computed`. */
export interface BarConfig {
  filters?: readonly (FilterField | false)[]
  /** The values of the filter `sort`. */
  sorts?: readonly SortOption[]
  menus?: readonly BarMenu[]
  create?: CreateMenu
}
