import type { WireNumber } from '@/lib/wire'
import { userValueFromId } from '../members/memberLookup'

/** One member or group in an item's list of roles. */
export interface RecipientEntry {
  /** "group"; anything else is a member. */
  recipientType: string
  recipientID: WireNumber
  name?: string
}

export function isGroup(recipientType: string): boolean {
  return recipientType === 'group'
}

function surNameOf({ recipientType, recipientID }: RecipientEntry): string {
  return isGroup(recipientType) ? '' : userValueFromId(recipientID, 'surName')
}

/** Entries without a surname, such as groups, count as equal to any other. */
export function compareRecipientSurNames(a: RecipientEntry, b: RecipientEntry): number {
  const [first, second] = [surNameOf(a), surNameOf(b)]
  return first && second ? first.localeCompare(second) : 0
}
