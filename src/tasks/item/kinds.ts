import { areaLocks } from '@/core/members/role/areaLocks'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import type { TaskRecord } from './taskRecord'

const kindWords = new Map([
  ['REPAIR', 'repair'],
  ['WALK', 'walk'],
  ['INSPECTION', 'inspection'],
  ['GUEST', 'guestRequest'],
])

const isToolKind = (type: string): boolean => zubs.getTmToolV2TasksType().includes(type)

/** The item type under which the watch list and the bookmarks know the item. */
export function kindWordOf({ type, dayID }: Pick<TaskRecord, 'type' | 'dayID'>): string {
  if (isToolKind(type)) return type
  return kindWords.get(type) ?? (dayID ? 'task' : 'todo')
}

/** The state that keeps an outside member out of this kind's searches. */
export function exclusionCriterionOf(type: string): string {
  if (isToolKind(type)) return areaLocks.taskTools
  return { REPAIR: areaLocks.repairTool, GUEST: areaLocks.guestRequest }[type] ?? areaLocks.tasks2
}

/** The name of a kind of item. */
export function typeTranslation(kind: string, plural = false): string {
  const wanted = kind.toLowerCase()
  if (wanted === 'guest') return plural ? t('guest requests', 'statistic') : t('guest request', 'statistic')
  if (wanted === 'repair') return plural ? t('repairs', 'statistic') : t('repair', 'statistic')
  if (wanted === 'tasks') return plural ? t('tasks', 'statistic') : t('task', 'statistic')
  const tool = Object.values(zubs.getTmTools()).find(({ v2_tasks_type, key }) =>
    [v2_tasks_type, key].some((name) => name.toLowerCase() === wanted),
  )
  if (tool) return plural ? tool.titleListing : tool.titleDetail
  return plural ? `${kind}s` : kind
}

/** Whether the item's zub numbers items of its kind. */
export function showsTickets({ type, zubID }: Pick<TaskRecord, 'type' | 'zubID'>): boolean {
  const zub = zubs.get()[zubID]
  const settings = { REPAIR: zub?.repairSettings, GUEST: zub?.guestSettings }[type]
  return (settings?.numeration || 'none') !== 'none'
}
