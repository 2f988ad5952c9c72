import { ajax } from '@/core/http/ajax'
import { path } from '@/lib/path'

/** The imports of iCal files into a calendar. The answers are the server's own, and are passed on as they are. */
export const calendarApi = {
  /** The calendars that the member may edit. */
  getEditableCalendars: () => ajax('calendar/editable').get(),

  getICalImports: (calendarID: number) => ajax(path`calendar/${calendarID}/iCalImports`).get(),

  importICalFile(calendarID: number, file: File, runInBackground = false) {
    const form = new FormData()
    form.append('file', file)
    form.append('runInBackground', String(runInBackground))
    return ajax(path`calendar/${calendarID}/iCalImports/file`).post(form)
  },

  retryImportICalFile: (calendarID: number, importID: number, runInBackground = false) =>
    ajax(path`calendar/${calendarID}/iCalImports/${importID}/retry`).post({ runInBackground }),

  deleteICalImport: (calendarID: number, importID: number) =>
    ajax(path`calendar/${calendarID}/iCalImports/${importID}`).delete(),
}
