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

/** The data type whose fields a repair order of this type has. */
export function dataTypeOf(demo: Demo, task: TaskContent) {
  if (task.type !== 'REPAIR') return undefined
  const path = pathTo(categoryForest(demo, task), task.categoryID)
  return path.findLast(({ fields }) => fields?.dataTypeID)?.fields?.dataTypeID
}

/** The node's name. A zub's root says nothing. */
const nameOf = (forest: DemoForest, ID: number) => pathTo(forest, ID).slice(1).at(-1)?.name

const withExtra = (name: string | undefined, extra: string) => [name, extra].filter(Boolean).join(', ')

export const categoryName = (demo: Demo, task: DemoTask) =>
  withExtra(
    nameOf(categoryForest(demo, task), task.categoryID) ?? referenceOf(demo).formerTypes.get(task.categoryID),
    task.catExtra,
  )

export const locationName = (demo: Demo, task: DemoTask) =>
  withExtra(nameOf(referenceOf(demo).locations, task.locationID), task.locExtra)

export const plainText = (markup: string) =>
  markup
    // These stand within a word or right before a comma.
    .replace(/<\/?(a|b|em|i|span|strong|u)\b[^>]*>/g, '')
    .replace(/<[^>]*>|&nbsp;/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
