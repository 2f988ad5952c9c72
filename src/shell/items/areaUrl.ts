/*
 * Maps the name of an item type or area to the path of its list, by a fixed table first, then by
 * the task tools.
 */
import { path } from '@/lib/path'
import { findTool } from './taskTool'
import {
  EVENT_TYPES,
  GUEST_TYPES,
  INSPECTION_TYPES,
  REPAIR_TYPES,
  TASK_TYPES,
  typeTable,
  WALK_TYPES,
} from './typeTable'

const AREAS = typeTable([
  [['dashboard', 'home'], '/home'],
  [['analytics'], '/analytics'],
  [['handover', 'handovers'], '/handovers'],
  [['news'], '/news'],
  [[...TASK_TYPES, ...WALK_TYPES, ...INSPECTION_TYPES, 'task2', 'tasks', 'tasks2'], '/tasks'],
  [[...REPAIR_TYPES, 'repairs', 'repairTool'], '/repair'],
  [[...GUEST_TYPES, 'guest', 'guests', 'guestRequests'], '/guest'],
  [['idea', 'ideas'], '/ideas'],
  [['handbook', 'handbooks', 'article', 'articles'], '/handbooks'],
  [[...EVENT_TYPES, 'calendar', 'calendars', 'calendar2', 'event'], '/calendar'],
  [['housekeeping'], '/housekeeping'],
])

/** The list route of an item type or area; the home screen when none is known. */
export function getAreaURL(type: string): string {
  // A name in the table never gets as far as the tools: "news" gives "/news" at once, whereas a
  // tool's name leads to "/tmTool/" with that tool's key.
  const area = AREAS.get(type)
  if (area) return area
  const tool = findTool(type)
  return tool ? path`/tmTool/${tool.key}` : '/home'
}
