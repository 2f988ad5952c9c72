/*
 * Gives a work or a room its background and text colour as an inline style. Both exported
 * functions reduce the statuses to one key of the palette that the caller passes in, and
 * `colorsFor` looks it up; no colour means no style.
 */
import type { StyleValue } from 'vue'
import { lightOrDark } from '@/lib/color/colors'
import type { Palette } from './palette'
import type { RoomStatuses } from './statuses'

const COLORS_OF_ROOMS: Partial<Record<string, string>> = {
  dirty: 'open',
  pickup: 'rework',
  failed: 'failed',
  clean: 'inspection_pending',
  inspected: 'done',
}

/** The text suits its background. */
function colorsFor(status: string | undefined, palette: Palette): StyleValue {
  const color = status && palette[status]
  if (!color) return undefined
  const onLight = ['waiting', 'no_cleaning'].includes(status)
    ? 'var(--color-text-muted)'
    : 'var(--color-text)'
  return { backgroundColor: color, color: lightOrDark(color) === 'dark' ? '#fff' : onLight }
}

/** The colours of a work's status. */
export function workColors(
  { workStatus, routineType = '' }: { workStatus?: string; routineType?: string },
  palette: Palette,
): StyleValue {
  // An open inspection looks like the cleaning that awaits it.
  if (workStatus === 'open' && routineType === 'inspection') return colorsFor('inspection_pending', palette)
  // Pausing is coloured for cleaning and inspection alone; a work without a routine type counts as
  // neither and stays plain.
  const isPlain = workStatus === 'paused' && !['housekeeping', 'inspection'].includes(routineType)
  return isPlain || workStatus === 'unassigned' ? undefined : colorsFor(workStatus, palette)
}

/** The colours of a room's statuses. Either may say that it is closed. */
export function roomColors(
  { housekeepingStatus, frontOfficeStatus }: RoomStatuses,
  palette: Palette,
): StyleValue {
  // Closing hides the cleaning state: "dirty" with "out_of_order" takes the colour of
  // "out_of_order".
  const closed = ['out_of_order', 'out_of_service'].find((status) =>
    [housekeepingStatus, frontOfficeStatus].includes(status),
  )
  return colorsFor(closed ?? COLORS_OF_ROOMS[housekeepingStatus ?? ''], palette)
}
