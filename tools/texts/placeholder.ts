import { calendarNames } from '../../src/i18n/localeRecord.ts'
import type { TextKey } from './sources.ts'

/** Keys that the client builds only at run time, so that no call in its sources names them. */
export const placeholder: TextKey[] = Object.values(calendarNames)
  .flat()
  .map((text) => ({ category: 'mobileApp', text }))
