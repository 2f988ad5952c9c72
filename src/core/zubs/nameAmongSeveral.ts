import { zubs } from './zubs'

/** The zub's name for a member of several. Whoever is in one alone need not be told. */
export const nameAmongSeveral = (zubID: number): string => (zubs.size() > 1 ? zubs.getName(zubID) : '')
