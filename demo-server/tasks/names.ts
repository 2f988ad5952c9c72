import type { WireTypeFields } from '@/core/reference/typeNode'
import { referenceOf } from '../reference/seed'
import { pathTo, type DemoForest } from '../reference/tree'
import type { Demo } from '../state'
import { toolTreesOf } from '../types/toolTrees'
import { isToolItem, type DemoTask, type TaskContent } from './task'

/** The tree that the item's `categoryID` belongs to. */
export function categoryForest(demo: Demo, task: TaskContent): DemoForest<WireTypeFields> {
  const { repairTypes, guestRequestTypes, taskCategories } = referenceOf(demo)
  if (task.type.startsWith('REPAIR')) return repairTypes
  if (task.type.startsWith('GUEST')) return guestRequestTypes
  return isToolItem(task) ? toolTreesOf(demo).complaintTypes : taskCategories
}

/** The node's name and the free text. A zub's root says nothing. */
function nameOf(forest: DemoForest, ID: number, extra: string): string {
  return [pathTo(forest, ID).slice(1).at(-1)?.name, extra].filter(Boolean).join(', ')
}

export const categoryName = (demo: Demo, task: DemoTask) =>
  nameOf(categoryForest(demo, task), task.categoryID, task.catExtra)

export const locationName = (demo: Demo, task: DemoTask) =>
  nameOf(referenceOf(demo).locations, task.locationID, task.locExtra)

export const plainText = (markup: string) =>
  markup
    // These stand within a word or right before a comma.
    .replace(/<\/?(a|b|em|i|span|strong|u)\b[^>]*>/g, '')
    .replace(/<[^>]*>|&nbsp;/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
