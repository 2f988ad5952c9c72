/*
 * Merges the route's parameters with the facts of an intent into one plain object, read once when
 * called. Later navigation does not change it.
 */
import { routeParams } from '@/core/navigation/routeParams'
import { zubs } from '@/core/zubs/zubs'
import { parseId } from '@/lib/wire'
import type { IntentInfos } from '@/shell/intents/quivoraIntent'
import type { EditMode } from '../../item/taskRecord'

export type FormParams = ReturnType<typeof readFormParams>

/** What the address says about the form. The facts of an intent hold over it, but for the kind. */
export function readFormParams(infos: IntentInfos = {}) {
  const route = routeParams.all()
  // Takes the first usable ID, the intent's before the route's: 5 and 12 give 5, but 0 and 12 give
  // 12, as zero counts as missing.
  const id = (name: 'zubID' | 'locationID' | 'categoryID' | 'assetID') =>
    [infos[name], route[name]].map(parseId).find(Boolean) ?? undefined
  const taskID = parseId(route.taskID)
  // Any value other than `future`, even a missing one, limits the edit to `onlyMe`.
  const editMode: EditMode = route.editMode === 'future' ? 'future' : 'onlyMe'
  const toolName = routeParams.get('toolName')
  // `edit` exists only with a task ID, and its day falls back to 0. A `roomLocation` in the route
  // precedes both sources of `locationID`.
  return {
    type: route.type ?? zubs.getTmToolByKey(toolName)?.v2_tasks_type ?? 'TASK',
    toolName,
    edit: taskID ? { key: { taskID, dayID: parseId(route.dayID) ?? 0 }, editMode } : undefined,
    isWalkSetup: route.mode === 'setup',
    zubID: id('zubID'),
    locationID: parseId(route.roomLocation) ?? id('locationID'),
    locExtra: infos.locExtra ?? route.locExtra,
    locName: infos.locName,
    categoryID: id('categoryID'),
    catExtra: infos.catExtra ?? route.catExtra,
    assetID: id('assetID'),
    useTemplateID: parseId(route.useTemplateID),
    sort: route.sort,
  }
}
