/*
 * Gathers the reference data of a demo into one state object: location, type and category forests
 * from the neighbouring seeds, plus the absences and meta types made here. The routes reach all of
 * it through `referenceOf`. The forests and absences are Maps, so handlers can change them in
 * place.
 */
import type { WireAbsence } from '@/core/reference/absenceInfo'
import type { WireMetaType } from '@/core/reference/metaStructure'
import { dayFromToday } from '../clock'
import { GROUP, USER, ZUB } from '../hotel/ids'
import { defineState } from '../state'
import { seedHandbookCategories, seedTemplateCategories } from './categories'
import { seedLocations } from './locations'
import {
  RESORT_OFFSET,
  seedGuestRequestTypes,
  seedRepairTypes,
  seedTaskCategories,
  TASK_CATEGORY,
} from './typeTrees'

function seedAbsences(): Map<number, WireAbsence> {
  return new Map<number, WireAbsence>([
    [
      USER.sso,
      {
        startTime: dayFromToday(-2),
        endTime: dayFromToday(6),
        standInList: [{ type: 'projectUser', standInID: USER.manager }],
      },
    ],
    [
      USER.nopin,
      {
        startTime: dayFromToday(-1),
        endTime: dayFromToday(2),
        standInList: [{ type: 'group', standInID: GROUP.nightAudit }],
      },
    ],
  ])
}

function seedMetaTypes(): Record<string, WireMetaType> {
  // Choices are numbered on from `firstID`: 31 with three names gives 31, 32 and 33. The gap
  // before 41 keeps the two lists apart.
  const choices = (firstID: number, ...names: string[]) =>
    names.map((name, index) => ({ ID: firstID + index, name }))
  return {
    1: { type: 'tag', name: 'Keywords' },
    2: { type: 'text', name: 'Document number' },
    3: { type: 'select', name: 'Review cycle', select: choices(31, 'Quarterly', 'Twice a year', 'Yearly') },
    4: { type: 'mselect', name: 'Shifts', select: choices(41, 'Early', 'Late', 'Night') },
  }
}

/**
 * The default category must exist in its own hotel's tree, so the resort's is shifted like the
 * tree itself: 3010 + 500 = 3510.
 */
export const referenceOf = defineState(() => ({
  locations: seedLocations(),
  taskCategories: seedTaskCategories(),
  defaultCategories: {
    [ZUB.city]: TASK_CATEGORY.general,
    [ZUB.resort]: TASK_CATEGORY.general + RESORT_OFFSET,
  },
  repairTypes: seedRepairTypes(),
  guestRequestTypes: seedGuestRequestTypes(),
  /** Names of deleted types by ID. Their entries keep them. */
  formerTypes: new Map<number, string>(),
  handbookCategories: seedHandbookCategories(),
  templateCategories: seedTemplateCategories(),
  metaTypes: seedMetaTypes(),
  /** By member ID. */
  absences: seedAbsences(),
}))
