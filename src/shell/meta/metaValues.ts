import type { MetaType } from '@/core/reference/metaStructure'

/** The values of one meta type. Those of a select type are the chosen options' names by their IDs. */
export type MetaValues = readonly string[] | Record<string, string>

/** An item's meta data, by the key of each type. */
export type MetaMap = Record<string, MetaValues>

export interface MetaField {
  key: string
  type: MetaType
  values: string[]
  /** The IDs of the chosen options. */
  chosen: string[]
}

/** One field for each key of the map; keys of unknown types are left out. */
export function metaFields(map: MetaMap, types: Record<string, MetaType>): MetaField[] {
  return Object.entries(map).flatMap(([key, data]) => {
    const type = types[key]
    return type ? { key, type, values: Object.values<string>(data), chosen: Object.keys(data) } : []
  })
}

/** What a select type holds when these options are chosen. */
export function valuesOfChoice({ options = [] }: MetaType, chosen: readonly string[]): MetaValues {
  return Object.fromEntries(
    options.filter(({ value }) => chosen.includes(String(value))).map(({ value, name }) => [value, name]),
  )
}
