import { isRecord, readEach, toList, toNumber, type WireList, type WireNumber } from '@/lib/wire'

export interface WireModule {
  ID: WireNumber
  settings?: {
    moduleType?: string
    /** The server writes an empty record as `[]`. */
    config?: Record<string, unknown> | [] | null
    columnOptions?: WireList<unknown>
  } | null
}

export interface WireContainer {
  ID: WireNumber
  settings?: { columns?: WireList<WireList<WireNumber>> } | null
}

export interface DashboardModuleRecord {
  ID: number
  /** "statistics", "list", "memorized" and others. */
  moduleType: string
  config: Record<string, unknown>
  columnOptions: unknown[]
}

/** The board's container, with the modules of each column. */
export interface DashboardContainerRecord {
  ID: number
  columns: DashboardModuleRecord[][]
}

export function toModule({ ID, settings }: WireModule): DashboardModuleRecord {
  return {
    ID: toNumber(ID),
    moduleType: settings?.moduleType ?? '',
    config: isRecord(settings?.config) ? settings.config : {},
    columnOptions: toList(settings?.columnOptions),
  }
}

/** Of several containers only the first is shown. A module ID without a record is left out. */
export function toContainer(
  containers: WireList<WireContainer> | undefined,
  modules: WireList<WireModule> | undefined,
): DashboardContainerRecord | undefined {
  const byID = new Map(readEach(modules, toModule).map((module) => [module.ID, module]))
  const [first] = toList(containers)
  return (
    first && {
      ID: toNumber(first.ID),
      columns: toList(first.settings?.columns).map((column) =>
        toList(column).flatMap((ID) => byID.get(toNumber(ID)) ?? []),
      ),
    }
  )
}
