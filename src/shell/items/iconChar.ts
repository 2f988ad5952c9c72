/*
 * Gives an item type the character that draws its icon, from a table in which related names share
 * one glyph.
 */
import { GUEST_TYPES, INSPECTION_TYPES, REPAIR_TYPES, TASK_TYPES, typeTable, WALK_TYPES } from './typeTable'

/**
 * Stands in for a type that has no row, including a template whose remaining name has none.
 */
const DEFAULT_GLYPH = '\uE929'

const GLYPHS = typeTable([
  [['qvWork', 'qvWorkGroup', 'qvRoutine', 'qvSettingGroup', 'housekeeping'], '\uE92B'],
  [[...REPAIR_TYPES, 'repairTool', 'ppmWork', 'ppmWorkGroup', 'ppmSettingGroup', 'ppmRoutine'], '\uE602'],
  [['moment', 'moments'], '\uE936'],
  [['handovers', 'handover'], '\uE00C'],
  [['projectUser', 'user', 'member'], '\uE609'],
  [[...GUEST_TYPES, 'feeds'], '\uE900'],
  [['lostAndFound'], '\uE94B'],
  [['zub', 'backup', 'activity'], '\uE006'],
  [['chat', 'chChat', 'chMessage', 'feedback'], '\uE00E'],
  [['news'], '\uE009'],
  [[...TASK_TYPES, 'tasks', 'tasks2', 'collectiveTask'], '\uE00D'],
  [['ppm'], '\uE932'],
  [['assets', 'amAsset'], '\uE931'],
  [['category', 'handbook', 'article'], '\uE007'],
  [['ideas', 'idea'], '\uE00A'],
  [['exit'], '\uE00B'],
  [['calendar', 'CALENDAR', 'calendarEvent', 'appointmentPool', 'calendarEntry'], '\uE008'],
  [['calendar2'], '\uE901'],
  [['dashboard', 'home'], '\uE010'],
  [['analytics'], '\uE90C'],
  [['memorized'], '\uE605'],
  [['settings'], '\u00B6'],
  [WALK_TYPES, '\uE914'],
  [INSPECTION_TYPES, '\uE913'],
  [['TOOL1', 'complaint', 'complaints', 'taskIDMatchDbObject', 'tmTool1Event', 'complaintsIcon'], '\uE92A'],
])

/** The icon code point of an item type. A template takes the icon of what it makes. */
export function getIconChar(type: string): string {
  const key = type.includes('_TEMPLATE') ? type.replace('_TEMPLATE', '').toLowerCase() : type
  return GLYPHS.get(key) ?? DEFAULT_GLYPH
}
