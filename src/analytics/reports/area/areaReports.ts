/** The types under which an area's reports are made and listed. The two differ for guest requests. */
export function reportTypesOf(area: string): { reportType: string; listingReportType: string } {
  switch (area.toUpperCase()) {
    case 'REPAIR':
      return { reportType: 'repairTool', listingReportType: 'repairTool' }
    case 'GUEST':
      return { reportType: 'guestRequest', listingReportType: 'guestRequests' }
    default:
      return { reportType: area, listingReportType: area }
  }
}
