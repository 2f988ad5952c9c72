/*
 * Gathers the texts, list path, category tree and follow-up offer in which the detail screens of
 * tasks, repair orders, guest requests and tool items differ. detailKindOf chooses by the item's
 * type and builds the kind afresh at each call, since its texts are translated at that moment; one
 * that is kept would not follow a change of language. Tool items start from the plain task and
 * replace what the tool defines itself. A type that no tool claims ends as a plain task.
 */
import type { TreeOperations } from '@/core/reference/tree'
import { guestRequestTypes, repairType, taskCategories } from '@/core/reference/typeTrees'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { path } from '@/lib/path'
import type { TaskRecord } from '../item/taskRecord'
import { tmToolType } from '../types/tmToolType'

/** What differs between the kinds of item on their detail screen. Texts are in the current language. */
export interface DetailKind {
  title: string
  listPath: string
  /**
   * Undefined for a tool without a tree of its own; categoryTexts then falls back to the category
   * name stored with the item.
   */
  categories?: TreeOperations
  /**
   * Set for tool items only. Its notificationItemType lets namesItem recognise the tool's own
   * notifications.
   */
  tool?: TmToolRecord
  deleteQuestion: string
  allMustFinish: string
  /**
   * A function, because the number goes into the text: 2 gives 'One of 2 recipients has to fulfil
   * the task' for a task.
   */
  oneMustFinish(count: number): string
  /** The offer that follows a creation. */
  another?: { label: string; intentType: string }
}

const task = (): DetailKind => ({
  title: t('Task', 'tasks'),
  listPath: '/tasks',
  categories: taskCategories,
  deleteQuestion: t('Delete this task for ALL users?', 'tasks'),
  allMustFinish: t('All recipients have to fulfil the task', 'tasks'),
  oneMustFinish: (count) =>
    t('One of %count recipients has to fulfil the task', 'tasks', { '%count': count }),
})

const repair = (): DetailKind => ({
  title: t('Repair order', 'repairs'),
  listPath: '/repair',
  categories: repairType,
  deleteQuestion: t('Delete this repair order for ALL users?', 'tasks'),
  allMustFinish: t('All recipients have to fulfil the repair order', 'tasks'),
  oneMustFinish: (count) =>
    t('One of %count recipients has to fulfil the repair order', 'tasks', { '%count': count }),
  another: { label: t('Create another repair order', 'repairs'), intentType: 'create_repair' },
})

const guestRequest = (): DetailKind => ({
  title: t('Guest request', 'guestRequests'),
  listPath: '/guest',
  categories: guestRequestTypes,
  deleteQuestion: t('Delete this guest request for ALL users?', 'tasks'),
  allMustFinish: t('All recipients have to fulfil the guest request', 'tasks'),
  oneMustFinish: (count) =>
    t('One of %count recipients has to fulfil the guest request', 'tasks', { '%count': count }),
  another: { label: t('Create another guest request', 'guestRequests'), intentType: 'create_guest' },
})

/**
 * The spread has to come first, so that the tool's fields win over the task's; the delete question
 * and the completion texts stay those of a task. The categories are written even when undefined,
 * or a tool without a tree would offer the task categories.
 */
const toolItem = (tool: TmToolRecord): DetailKind => ({
  ...task(),
  tool,
  title: tKey(tool.titleDetail, 'tmTool'),
  listPath: path`/tmTool/${tool.key}`,
  categories: tool.categoryTreeKey ? tmToolType.forKey(tool.categoryTreeKey) : undefined,
  another: {
    label: t('Create another %type', 'tmTool', { '%type': tool.titleDetail }),
    intentType: `create_generic_${tool.v2_tasks_type}`,
  },
})

/** The item's type decides, so a link that names the wrong area or tool still shows it as what it is. */
export function detailKindOf({ type, zubID }: Pick<TaskRecord, 'type'> & { zubID?: number }): DetailKind {
  if (type === 'REPAIR') return repair()
  if (type === 'GUEST') return guestRequest()
  // Finds the key of the tool whose type is the item's, then fetches the record by that key for
  // the same zubID. Without a match the key is undefined and the lookup is skipped. The zubID may
  // be missing, as when useTaskItem knows only the expected type before the item has loaded.
  const key = Object.values(zubs.getTmTools(zubID)).find((tool) => tool.v2_tasks_type === type)?.key
  const tool = key && zubs.getTmToolByKey(key, zubID)
  return tool ? toolItem(tool) : task()
}
