/*
 * Works out the address of an item's form and goes there. For a repeating item editItem first asks
 * which repeats are meant and hands the answer to editRoute as the mode.
 */
import { router } from '@/core/navigation/router'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { t } from '@/i18n/lang'
import { path } from '@/lib/path'
import { askWhichToEdit } from '../../item/askWhichRepeats'
import { isRepeating, type EditMode, type TaskKey, type TaskRecord } from '../../item/taskRecord'

type Edited = TaskKey & Pick<TaskRecord, 'type'>

/** The address of the item's form. Only a repeating item has a `mode`. */
export function editRoute(item: Edited, tool?: Pick<TmToolRecord, 'key'>, mode?: EditMode): string {
  // A REPAIR item with taskID 7 and dayID 0 gets /repair/edit/7/0/REPAIR, but
  // /tasks/edit/7/0/onlyMe with the mode onlyMe: the repair and guest addresses are used only
  // without a mode.
  const { taskID, dayID, type } = item
  const edit = `edit/${taskID}/${dayID}`
  const editWithMode = mode ? `${edit}/${mode}` : edit
  if (tool) return path`/tmTool/${tool.key}/` + edit + (mode ? '' : path`?type=${type}`)
  if (type === 'WALK' || type === 'INSPECTION') return `/walk/${editWithMode}?type=${type}`
  if (type === 'REPAIR' && !mode) return `/repair/${edit}/REPAIR`
  if (type === 'GUEST' && !mode) return `/guest/${edit}/GUEST`
  return `/tasks/${editWithMode}`
}

export async function editItem(item: TaskRecord, tool?: TmToolRecord): Promise<void> {
  const mode = isRepeating(item)
    ? await askWhichToEdit(t('Which tasks do you want to edit?', 'tasks'), t('Edit only this task', 'tasks'))
    : undefined
  // A repeating item without a mode means that no choice was made, so the member stays on the
  // page.
  if (mode || !isRepeating(item)) await router.push(editRoute(item, tool, mode))
}
