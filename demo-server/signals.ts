import type { Request } from 'express'
import { defineState, type Demo } from './state'

/** The names of what phones hold and read again when they are told that it has changed. */
const cacheKeys = [
  'apiPartners',
  'assetTypes',
  'baseData',
  'calendar',
  'guestTypes',
  'handbookCats',
  'locations',
  'meta',
  'repairTypes',
  'rights',
  'settingGroups',
  'taskCategories',
  'templateCategories',
  'tmToolType_complaintTypes',
] as const

export type CacheKey = (typeof cacheKeys)[number]

/** Which writes change what. Phones cannot change the rest. */
const writes: [path: RegExp, ...keys: CacheKey[]][] = [
  [/^\/(user\/(changeUserSettings|register)|admin\/changeRole)$/, 'baseData', 'rights'],
  [/^\/user\/setImportantSettings$/, 'baseData'],
  [/^\/handbook\/\w+Category$/, 'handbookCats'],
  [/^\/repairTypes\//, 'repairTypes'],
  [/^\/guestRequestTypes\/|^\/repairTypes\/\w+DataType/, 'guestTypes'],
  [/^\/tmToolTypes\/|^\/repairTypes\/\w+DataType/, 'tmToolType_complaintTypes'],
  [/^\/assetTypes|^\/assetManagement\/\w+Type\b/, 'assetTypes'],
  [/^\/housekeeping\/labels\//, 'settingGroups'],
]

/** What each session has not been told yet. */
const untoldOf = defineState(() => new Map<string, Set<CacheKey>>())

/** Everybody's next answer says that the data under these keys has changed. */
export function signalChange(demo: Demo, keys: readonly CacheKey[] = cacheKeys): void {
  for (const untold of untoldOf(demo).values()) for (const key of keys) untold.add(key)
}

/** Notes what a request has changed, and gives the header by which its answer tells what had changed before. */
export function signalsFor(demo: Demo, request: Request): Record<string, string> {
  const sessionID = request.get('X-Si') ?? ''
  const untold = [...(untoldOf(demo).get(sessionID) ?? [])]
  if (sessionID) untoldOf(demo).set(sessionID, new Set())

  const isWrite = request.method !== 'GET'
  for (const [path, ...keys] of writes) if (isWrite && path.test(request.path)) signalChange(demo, keys)
  if (!untold.length) return {}
  // From a stored answer, the browser would take the header again with each 304.
  return { 'X-Quivora-Cache-Update': untold.join(), 'Cache-Control': 'no-store' }
}
