import type { DateFormat, GroupRecord, ZubRecord } from '@/core/zubs/records'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { userCore } from './userCore'

const possibleModules = [
  'home',
  'handovers',
  'news',
  'ideas',
  'handbook',
  'tasks2',
  'calendar2',
  'repairTool',
  'guestRequest',
  'housekeeping',
  'assets',
  'ppm',
] as const

export type ModuleKey = (typeof possibleModules)[number]

const defaultDateFormat: DateFormat = {
  key: 'default',
  name: 'DD.MM.YYYY HH:mm',
  example: '29.12.2016 18:09',
  formats: { date: 'DD.MM.YYYY', time: 'HH:mm', datetime: 'DD.MM.YYYY HH:mm', dateonly: 'DD.MM.' },
}

const systemGroups = ['Admin', 'MainAdmin']

function getActiveZubs(): ZubRecord[] {
  return zubs.getArray().filter((zub) => zub.users[userCore.get().ID]?.isActivated)
}

/** Whether that zub has the product; without a zub, whether any has it in which the member is activated. */
function hasProduct(product: string, zubID?: number | null): boolean {
  const candidates = zubID ? [zubs.get()[zubID]] : getActiveZubs()
  return candidates.some((zub) => zub?.products.includes(product))
}

/** An ordinary group cannot pass for a system group by taking its name. */
function getGroupByName(name: string, zub: ZubRecord): GroupRecord | undefined {
  const isPublic = systemGroups.includes(name) ? 0 : 1
  return Object.values(zub.groups).find((group) => group.name === name && group.isPublic === isPublic)
}

function isInGroup(name: string, member: { ID: number }, zubID: number): boolean {
  const zub = zubs.get()[zubID]
  const group = zub && getGroupByName(name, zub)
  return group !== undefined && zubs.getGroup2Users(group.ID).includes(member.ID)
}

/** What `user` answers about the member's zubs. */
export const memberZubs = {
  getActiveZubs,
  hasProduct,
  getUserIsAdmin: (member: { ID: number }, zubID: number) => isInGroup('Admin', member, zubID),
  getUserIsMainAdmin: (member: { ID: number }, zubID: number) => isInGroup('MainAdmin', member, zubID),

  /** The areas of the app that the member can enter, in menu order. */
  getModules(): ModuleKey[] {
    const hasHelpZubs = Object.keys(zubs.getHelpZubs()).length > 0
    return possibleModules.filter((module) => hasProduct(module) || (module === 'handbook' && hasHelpZubs))
  },

  /** The current zub first, then by name. */
  getSortedZubs(): ZubRecord[] {
    if (!userCore.get().ID) return []
    const rank = (zub: ZubRecord) => (zub.ID === zubGlobals.zub?.ID ? 0 : 1)
    return zubs.getArray().sort((a, b) => rank(a) - rank(b) || a.name.localeCompare(b.name))
  },

  getDateFormat: (): DateFormat => ({ ...defaultDateFormat, ...zubGlobals.zub?.dateformat }),
}
