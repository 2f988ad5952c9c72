import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import type { ListKind } from '@/tasks/list/listKind'
import { guestList, repairList, taskList, toolList } from '@/tasks/list/listKinds'

/** The list that a listing module shows a part of, by the list type that boards store: an area of the rights table. */
export function findListKind(type: string): ListKind | undefined {
  if (type === 'tasks') return taskList()
  if (type === 'repair') return repairList(false)
  if (type === 'guest') return guestList(false)
  const tool = Object.values(zubs.getTmTools(zubGlobals.zub?.ID)).find(
    ({ accessedType }) => accessedType === type,
  )
  return tool && toolList(tool, false)
}
