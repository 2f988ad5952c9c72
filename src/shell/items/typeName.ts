/*
 * Gives the name of an item type in the singular or plural. Built-in types have a row in a table,
 * which comes first; for other types the titles of a matching task tool serve.
 */
import { zubTitle } from '@/core/zubs/wording'
import { t } from '@/i18n/lang'
import { findTool } from './taskTool'
import { GUEST_TYPES, REPAIR_TYPES, TASK_TYPES, typeTable } from './typeTable'

/**
 * Each row holds a function instead of the words, so `t` and `zubTitle` run at each call and not
 * once when the module loads.
 */
const NAMES = typeTable<() => [singular: string, plural: string]>([
  [['handovers', 'handover'], () => [zubTitle('handover'), zubTitle('handovers')]],
  [['projectUser', 'user', 'member'], () => [zubTitle('user'), zubTitle('members')]],
  [GUEST_TYPES, () => [t('Guest Request', 'home'), t('Guest Requests', 'home')]],
  [['news'], () => [t('News', 'home'), t('News', 'home')]],
  [[...TASK_TYPES, 'tasks', 'tasks2', 'WALK', 'INSPECTION'], () => [t('Task', 'home'), t('Tasks', 'home')]],
  [[...REPAIR_TYPES, 'repairTool'], () => [t('Repair order', 'home'), t('Repair orders', 'home')]],
  [['category', 'handbook', 'article'], () => [t('Article', 'home'), t('Articles', 'home')]],
  [['ideas', 'idea'], () => [t('Idea', 'home'), t('Ideas', 'home')]],
  [['chChat', 'chMessage'], () => [t('Chat', 'home'), t('Chats', 'chat')]],
  [['calendar'], () => [t('Calendar', 'home'), t('Calendars', 'home')]],
  [
    ['calendarEvent', 'appointmentPool', 'calendarEntry', 'calendar2'],
    () => [t('Appointment', 'home'), t('Appointments', 'home')],
  ],
])

/**
 * Without a matching tool, or with a title missing, the names are empty strings, so an unknown
 * type has a pair to choose from too.
 */
function toolNames(type: string): [singular: string, plural: string] {
  const tool = findTool(type)
  return [tool?.titleDetail ?? '', tool?.titleListing ?? '']
}

/** What the member calls this type of item; "" for an unknown one. */
export function getTypeName(type: string, count = 1): string {
  const [singular, plural] = NAMES.get(type)?.() ?? toolNames(type)
  // Zero takes the singular as well: `task` with 0 is `Task`, with 2 `Tasks`.
  return count > 1 ? plural : singular
}
