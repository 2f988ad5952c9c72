/*
 * Converts between records, IDs and the refs that picker results carry. A ref is the ID with a
 * letter for the type, which keeps members and groups with equal IDs apart in one list.
 */
import type { UserRecord } from '@/core/members/records'
import type { GroupRecord } from '@/core/zubs/records'
import type { RecipientType, SearchResult } from '../frame/picker'

export type Recipient = UserRecord | GroupRecord

export const memberResult = (ID: number): SearchResult => ({ ref: `${ID}/u` })
export const groupResult = (ID: number): SearchResult => ({ ref: `${ID}/g` })

export function isGroupRecord(record: object): record is GroupRecord {
  return 'isPublic' in record || 'meta' in record
}

export function recipientResult(record: Recipient): SearchResult {
  // The member's own fields are checked first, so a record with both `gender` and `meta` is a
  // member. A record with none of the known fields is taken for a member too.
  const isMember = 'gender' in record || 'isDummy' in record || !isGroupRecord(record)
  return isMember ? memberResult(record.ID) : groupResult(record.ID)
}

/** Reads "12/u" and "5/g". */
export function parseRecipient({ ref }: SearchResult): { type: RecipientType; ID: number } | undefined {
  // The pattern must match the whole ref, so "12/ux" gives undefined. The digits are tested as
  // text, which lets "0/u" through with ID 0.
  const [, digits, kind] = /^(\d+)\/([ug])$/.exec(ref) ?? []
  return digits ? { type: kind === 'u' ? 'user' : 'group', ID: Number(digits) } : undefined
}

/**
 * Keeps order and duplicates, and skips refs of the other type or ones that cannot be read.
 */
export function idsOf(results: readonly SearchResult[], type: RecipientType): number[] {
  return results.map(parseRecipient).flatMap((parsed) => (parsed?.type === type ? parsed.ID : []))
}
