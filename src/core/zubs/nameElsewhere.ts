import { zubGlobals } from './zubGlobals'
import { zubs } from './zubs'

/** The zub's name for a row that stands among those of the current one. Nothing for the current one itself. */
export const nameElsewhere = (zubID: number): string =>
  zubID === zubGlobals.zub?.ID ? '' : zubs.getName(zubID)
