import { calendarNames } from '../../src/i18n/localeRecord.ts'
import type { TextKey } from './sources.ts'

/** List filters as subtitles: their handles, and their paths with each "/" written "___2F". */
const filterKeys = [
  'all',
  '___2Fall',
  'mine',
  '___2Fmine',
  '___2Fmine___2FbyMe',
  'byMe',
  '___2Fmine___2FwithMe',
  'withMe',
  '___2Fmine___2FforMe',
  'forMe',
  '___2Fmine___2Fcommented',
  '___2Funpublished',
  '___2FmyArchive',
  '___2FmyArchive___2FbyMe',
  '___2FmyArchive___2FwithMe',
  '___2FmyArchive___2FforMe',
  '___2FmyArchive___2Fcommented',
]

const calendarKeys = [...Object.values(calendarNames).flat(), 'AM', 'PM']

/** Keys that the client builds only at run time, so that no call in its sources names them. */
export const placeholder: TextKey[] = [
  ...filterKeys.map((text) => ({ category: 'header', text })),
  ...calendarKeys.map((text) => ({ category: 'mobileApp', text })),
]
