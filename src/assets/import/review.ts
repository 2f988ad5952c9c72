/*
 * Judges a row that the server has recognised: which problems it has, and whether it starts out
 * confirmed for the import.
 */
import { toFlag } from '@/lib/wire'
import type { ImportRow, ImportTarget } from './importApi'

export type Problem = 'duplicate' | 'type' | 'location'

export interface ReviewRow {
  row: ImportRow
  problems: Problem[]
  isConfirmed: boolean
}

/**
 * The empty string also covers a type name that is null or absent. The list for locations has
 * none, so a row without any location is no problem.
 */
const NO_TYPE = ['Ambiguous type', 'Type not found', '']
const NO_LOCATION = ['Location not found', 'Ambiguous location']

/** A row that only lacks its location is imported, without one. */
export function reviewOf(row: ImportRow, option: ImportTarget['assetTypeOption']): ReviewRow {
  const problems: Problem[] = []
  if (toFlag(row.duplicateEntryDB) || toFlag(row.duplicateEntryFile)) problems.push('duplicate')
  if (option === 'multiple-types' && NO_TYPE.includes(row.assetTypeName ?? '')) problems.push('type')
  // This is settled before the location is checked. A row whose only problem is "Location not
  // found" stays confirmed, while a duplicate does not.
  const isConfirmed = problems.length === 0
  if (NO_LOCATION.includes(row.roomLocation ?? '')) problems.push('location')
  return { row, problems, isConfirmed }
}
