/*
 * Defines four kinds of short list and offers a search for each. `get` builds a search and leaves
 * everything else alone, whereas `setLabels` and `setWorkUnits` also keep the list at module
 * level. The lookups by ID read that kept list, so they give an empty string until a setter has
 * run.
 */
import { Building2, Hash, Tag } from 'lucide'
import { shallowRef } from 'vue'
import { t } from '@/i18n/lang'
import { ListSearch, type ListKind } from './ListSearch'

export interface WorkUnit {
  ID: number
  name: string
}

export interface Label extends WorkUnit {
  color?: string
}

const tags: ListKind<string> = {
  headline: () => t('Select tags', 'mobileApp'),
  refOf: (tag) => tag,
  // A tag is its own reference, so text that is not in the list still becomes a model.
  fromRef: (tag) => tag,
  lookOf: (name) => ({ name, icon: Hash }),
}

const labels: ListKind<Label> = {
  headline: () => t('Select label', 'mobileApp'),
  refOf: ({ ID }) => ID,
  lookOf: ({ name, color }) => ({ name, color, icon: Tag }),
}

const workUnits: ListKind<WorkUnit> = {
  headline: () => t('Select room', 'mobileApp'),
  refOf: ({ ID }) => ID,
  lookOf: ({ name }) => ({ name }),
}

const properties: ListKind<{ ID: number; name: string }> = {
  headline: () => t('Select properties', 'statistic'),
  refOf: ({ ID }) => ID,
  lookOf: ({ name }) => ({ name, icon: Building2 }),
}

/**
 * Shallow refs: replacing the whole list updates whoever reads it, changing an entry in place does
 * not.
 */
const keptLabels = shallowRef<readonly Label[]>([])
const keptUnits = shallowRef<readonly WorkUnit[]>([])

export const tagSearch = {
  get: (texts: readonly string[]) => new ListSearch(tags, texts),
}

export const zubSearch = {
  get: (list: readonly { ID: number; name: string }[]) => new ListSearch(properties, list),
}

/** To veto a label, set `mayAdd` (in the sheet) or `accepts` (everywhere) on the search. */
export const labelSearch = {
  get: (list: readonly Label[]) => new ListSearch(labels, list),
  // The assignment yields the list itself, so the new search and the later lookups by ID work on
  // the same entries.
  setLabels: (list: readonly Label[]) => new ListSearch(labels, (keptLabels.value = list)),
  getName: (ID: number) => keptLabels.value.find((label) => label.ID === ID)?.name ?? '',
  getColor: (ID: number) => keptLabels.value.find((label) => label.ID === ID)?.color ?? '',
}

export const workUnitSearch = {
  get: (list: readonly WorkUnit[]) => new ListSearch(workUnits, list),
  setWorkUnits: (list: readonly WorkUnit[]) => new ListSearch(workUnits, (keptUnits.value = list)),
  getName: (ID: number) => keptUnits.value.find((unit) => unit.ID === ID)?.name ?? '',
}
