import type { TmToolRecord } from '@/core/zubs/tmTools'
import { zubs } from '@/core/zubs/zubs'

/** The configurable task tool that has this item type or key. Of several, the last one holds. */
export function findTool(type: string): TmToolRecord | undefined {
  return Object.values(zubs.getTmTools()).findLast((tool) => tool.v2_tasks_type === type || tool.key === type)
}
