export type ReportFormat = 'Export' | 'PDF'

/** The type of a report names its format: "repairToolExport" or "repairToolPDF". */
export const reportFormat = (reportType: string): ReportFormat =>
  reportType.includes('PDF') ? 'PDF' : 'Export'

export const withFormat = (reportType: string, format: ReportFormat): string =>
  reportType.replace(format === 'PDF' ? 'Export' : 'PDF', format)
