import { toList, type WireFlag, type WireNumber } from '@/lib/wire'

/** A field that a task tool, or one of its trees, adds to its items. */
interface TmToolField {
  name: string
  label?: string
  type?: string
  optional?: WireFlag
  meta?: Record<string, unknown>
  value?: unknown
}

export interface TmToolTree {
  key: string
  ID?: WireNumber
  label?: string
  labelPlural?: string
  manageTemplate?: string
  manageLabel?: string
  optionEvaluation?: WireFlag
  additionalFields?: TmToolField[]
}

/** A kind of task item that a zub has configured for itself, such as complaints. */
export interface TmToolRecord {
  /** Identifies the tool across zubs. */
  key: string
  name: string
  titleListing: string
  titleDetail: string
  titleCreate?: string
  titleEdit?: string
  /** The stem of the tool's endpoints. */
  baseCtrl: string
  /** The type that the tool's items carry. */
  v2_tasks_type: string
  productName: string
  /** The tool's area in the rights table. */
  accessedType: string
  categoryTreeKey?: string
  locationTreeKey?: string
  trees?: TmToolTree[]
  additionalFields?: TmToolField[]
  /** Labels of `additionalFields` by field name. */
  fieldLabels?: Record<string, string>
  templates?: { form?: string; detail?: string }
  hasDispatcher?: WireFlag
  useAcception?: WireFlag
  notificationItemType?: string
  exportFields?: { key: string; label?: string }[]
  locationRequired?: WireFlag
  predefinedCategoryRequired?: WireFlag
  predefinedLocationRequired?: WireFlag
  searchType?: string
  icon?: string
}

export type TmToolMap = Record<string, TmToolRecord>

/** The first record of a key decides its place; later ones are laid over it field by field. */
export function mergeTools(tools: TmToolRecord[]): TmToolMap {
  const merged = new Map<string, TmToolRecord>()
  for (const tool of tools) {
    if (tool.key) merged.set(tool.key, { ...merged.get(tool.key), ...tool })
  }
  const withFields = <Owner extends TmToolRecord | TmToolTree>(owner: Owner): Owner => ({
    ...owner,
    additionalFields: toList(owner.additionalFields),
  })
  const withLists = (tool: TmToolRecord): TmToolRecord => ({
    ...withFields(tool),
    trees: toList(tool.trees).map(withFields),
  })
  return Object.fromEntries([...merged].map(([key, tool]) => [key, withLists(tool)]))
}

export function withFieldLabels(tool: TmToolRecord): TmToolRecord {
  const labels = (tool.additionalFields ?? []).map(({ name, label }) => [name, label ?? name] as const)
  return { ...tool, fieldLabels: tool.fieldLabels ?? Object.fromEntries(labels) }
}
