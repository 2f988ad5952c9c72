import type { IconNode } from 'lucide'
import type { ZubRecord } from '@/core/zubs/records'
import type { CreateKind, FilterField, SortOption } from '@/shell/list/bar/barConfig'
import type { Filters } from '@/shell/list/filters/filters'
import type { ListStyle } from '@/shell/list/vocabulary/listStyles'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import type { ExportSubject } from '../export/exportRequest'
import type { TaskSections } from './sections'

/** All that makes one list of the task family differ from the others. The functions are reactive. */
export interface ListKind {
  path: string
  url: string
  /** Sent with every request for the listing. */
  fixedQuery?: Filters
  defaults: () => Filters
  searchType: number
  /** A tool's type in the general search, which is tried when `searchType` finds none of its items. */
  ownSearchType?: number
  /** Whether an item of this type belongs here. Tools search under the same type as repair orders. */
  holds: (type: string) => boolean
  /** The item type that the list's PDF is asked for. */
  type: string
  sections: TaskSections
  /** The settings module of the saved filters. */
  module: string
  listStyle: { module: string; fallback: ListStyle }
  /** The list of tasks: it ends some days ahead, and asks before an unfinished checklist is closed. */
  isByDeadline?: true

  icon: IconNode
  title: () => string
  emptyTitle: () => string
  /** What follows the choice of whose items are shown. */
  fields: () => (FilterField | false)[]
  sorts?: () => SortOption[]
  createKinds: () => CreateKind[]
  createRoute: (zubID: ZubRecord['ID'], type?: string) => string
  /** For lists that can be exported; nothing for a member who may not. */
  exportSubject?: () => ExportSubject | false
  /** The menu rows for the types, data types and templates that the member may manage. */
  manage: () => (MenuAction | false)[]
}
