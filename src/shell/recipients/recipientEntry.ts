import { zubs } from '@/core/zubs/zubs'
import { toNumber, type WireNumber } from '@/lib/wire'
import { getGroupName } from '../groups/groups'
import { fromName, userValueFromId } from '../members/memberLookup'

/** One member or group in an item's list of roles. */
export interface RecipientEntry {
  /** "group"; anything else is a member. */
  recipientType: string
  recipientID: WireNumber
  name?: string
}

export function isRecipient(roles: readonly string[] | null | undefined): boolean {
  return roles?.some((role) => role === 'recipient' || role === 'recipientViaGroup') ?? false
}

export function isGroup(recipientType: string): boolean {
  return recipientType === 'group'
}

/** Reactive; empty until a member has been loaded. */
export function getRecipientName({ recipientType, recipientID, name = '' }: RecipientEntry): string {
  return isGroup(recipientType)
    ? getGroupName(toNumber(recipientID))
    : name || fromName(toNumber(recipientID))
}

export function getRecipientColor({ recipientType, recipientID }: RecipientEntry): string {
  if (!isGroup(recipientType)) return ''
  const group = zubs.getGroup(toNumber(recipientID))
  return group ? (group.meta?.color ?? '') : '#fff'
}

function surNameOf({ recipientType, recipientID }: RecipientEntry): string {
  return isGroup(recipientType) ? '' : userValueFromId(recipientID, 'surName')
}

/** Entries without a surname, such as groups, count as equal to any other. */
export function compareRecipientSurNames(a: RecipientEntry, b: RecipientEntry): number {
  const [first, second] = [surNameOf(a), surNameOf(b)]
  return first && second ? first.localeCompare(second) : 0
}
