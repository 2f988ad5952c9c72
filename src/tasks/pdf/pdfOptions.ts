import { mark, tKey } from '@/i18n/lang'
import { toNumber, type WireNumber } from '@/lib/wire'

/** What is printed: one item, or a list as it is shown. */
export interface PdfSubject {
  /** The item's type, or the list's. */
  type: string
  /** `taskID` and `dayID` of the item, or the list's query. */
  filters: Record<string, unknown>
  isDetailView?: boolean
  canScheduleReport?: boolean
  zubID?: number
  /** The item's checklist attachment. */
  checklist?: object
  /** The names of the list's sections that are unfolded. */
  sections?: readonly string[]
}

export interface PdfDefaults {
  fontSize?: WireNumber
  tasks?: Record<string, WireNumber>
  housekeeping?: Record<string, WireNumber>
  header?: Record<string, unknown>
  footer?: Record<string, unknown>
}

export interface FontSize {
  name: string
  point: number
}

const SIZES = [
  [mark('Big', 'pdf'), 1.5],
  [mark('Normal', 'pdf'), 0],
  [mark('Small', 'pdf'), -1.5],
] as const

/** `larger` is how much the normal size exceeds the zub's own. */
export const fontSizesOf = ({ fontSize }: PdfDefaults, larger = 2): FontSize[] =>
  SIZES.map(([name, more]) => ({ name: tKey(name, 'pdf'), point: toNumber(fontSize) + larger + more }))

export const startOptions = () => ({
  type: 'list',
  format: 'portrait',
  picturesPerRow: 2,
  tableCol: true,
  description: true,
  checklist: true,
  checklistDetails: true,
  checklistAttachments: true,
  table: { priority: true, deadline: true, type: true, title: true, location: true, attachements: true },
})

/** The zub's own defaults for one kind of document. All but the page format are switches. */
export function optionsOf(defaults: Record<string, WireNumber> = {}): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(defaults).map(([name, value]) => [name, name === 'format' ? value : toNumber(value) > 0]),
  )
}
