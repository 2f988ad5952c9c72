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
  /** What a list is printed of, where that is more than it shows. */
  scope?: string
  /** The names of the list's sections that are unfolded. */
  sections?: readonly string[]
}

/** What the PDF of a task or of a list of tasks holds. */
export const startOptions = () => ({
  type: 'list',
  tableCol: true,
  description: true,
  checklist: true,
  checklistDetails: true,
  checklistAttachments: true,
  table: { priority: true, deadline: true, type: true, title: true, location: true, attachements: true },
})
