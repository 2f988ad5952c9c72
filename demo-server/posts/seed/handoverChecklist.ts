/*
 * Stores a new checklist on each call and makes a pool of the given files plus a reference to it.
 * Both IDs are returned, because the checklist host goes by checklistID while the attachments hang
 * on poolID.
 */
import { referenceTo, storeChecklist } from '../../checklists/store'
import type { FileRecord } from '../../files/store'
import type { Demo } from '../../state'
import { createPool } from '../../uploads/pools'

const QUESTS = ['Count the cash', 'Hand over the emergency phone', 'Walk through the open arrivals']

/** What every shift at the front desk goes through, attached beside the files. */
export function withHandoverChecklist(demo: Demo, files: FileRecord[] = []) {
  const checklist = storeChecklist(demo, {
    title: '',
    mode: 'cooperative',
    fixedOrder: false,
    flags: [],
    quests: QUESTS.map((quest) => ({ quest, questType: 'quest', response: 'none', meta: {} })),
  })
  return { checklistID: checklist.ID, poolID: createPool(demo, [...files, referenceTo(checklist)]) }
}
