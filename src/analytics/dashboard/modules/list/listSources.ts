import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { guestList, repairList, taskList, toolList } from '@/tasks/list/listKinds'
import type { ListSource } from './listSource'
import { postSource } from './postSource'
import { taskSource } from './taskSource'

const sources: Partial<Record<string, () => ListSource>> = {
  tasks: () => taskSource(taskList()),
  repair: () => taskSource(repairList(false)),
  guest: () => taskSource(guestList(false)),
  news: () => postSource('news'),
  idea: () => postSource('idea'),
  handover: () => postSource('handover'),
}

/** The list behind a listing module, by the list type that boards store: an area of the rights table. */
export function findListSource(type: string): ListSource | undefined {
  const tools = Object.values(zubs.getTmTools(zubGlobals.zub?.ID))
  const tool = tools.find(({ accessedType }) => accessedType === type)
  return sources[type]?.() ?? (tool && taskSource(toolList(tool, false)))
}
