/** Producers spell one kind of item in many ways, so each row of a table lists all of its spellings. */
export function typeTable<Value>(
  rows: readonly [types: readonly string[], value: Value][],
): ReadonlyMap<string, Value> {
  return new Map(rows.flatMap(([types, value]) => types.map((type) => [type, value] as const)))
}

export const TASK_TYPES = ['task', 'TASK', 'taskEvent', 'todo', 'TODO', 'todoEvent']
export const WALK_TYPES = ['walk', 'WALK', 'walkthrough']
export const INSPECTION_TYPES = ['inspection', 'INSPECTION']
export const REPAIR_TYPES = ['repair', 'REPAIR', 'repairEvent']
export const GUEST_TYPES = ['guestRequest', 'GUEST', 'guestEvent']
export const EVENT_TYPES = ['calendarItem', 'calendarEntry', 'calendarEvent', 'CALENDAR']
