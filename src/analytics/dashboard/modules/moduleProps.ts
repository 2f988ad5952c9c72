import type { DashboardModuleRecord } from '../board/boardRecords'

/** What a board hands to each kind of module. */
export interface ModuleProps {
  module: DashboardModuleRecord
  /** In pixels; a module without one takes the room that it needs. */
  height?: number
}

/** Where the phone keeps what a module has last shown. */
export const keptAs = ({ ID }: DashboardModuleRecord): string => `dashboard/figures/${ID}`
