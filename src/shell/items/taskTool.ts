import type { TmToolRecord } from '@/core/zubs/tmTools'
import { zubs } from '@/core/zubs/zubs'

/**
 * The configurable task tool that has this item type or key, or else the one whose notifications name its items so.
 * Of several, the last one holds.
 */
export function findTool(type: string): TmToolRecord | undefined {
  const tools = Object.values(zubs.getTmTools())
  return (
    tools.findLast((tool) => tool.v2_tasks_type === type || tool.key === type) ??
    tools.findLast((tool) => tool.notificationItemType === type)
  )
}
