import type { IconNode } from 'lucide'
import type { Component } from 'vue'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import type { FilterOption } from '@/shell/list/bar/barConfig'
import type { Filters } from '@/shell/list/filters/filters'

interface ListEntry {
  key: string
  /** Of its detail. */
  address: string
  /** What its row is drawn from. */
  props: Record<string, unknown>
}

/** A list that a module can show a part of. */
export interface ListSource {
  path: string
  icon: IconNode
  emptyTitle: () => string
  /** Whose entries a module can be narrowed down to, in the words that boards store. */
  owners: () => FilterOption[]
  row: Component
  /** What a module's configuration asks for, in the list's own parameters. */
  filtersOf: (config: Record<string, unknown>) => Filters
  /** The first of these entries. The phone keeps them under `name`, and gives them until the fresh ones are there. */
  read: (config: Record<string, unknown>, name: string) => UpdatingPromise<ListEntry[]>
}
