/*
 * Derives a tint and an absence text from a result's look; without a colour the tint is undefined,
 * without a member's ID the text is empty.
 */
import type { CSSProperties } from 'vue'
import { absenceInfo } from '@/core/reference/absenceInfo'
import { groupStyle, legible } from '@/shell/groups/groupStyle'
import type { ResultLook } from './picker'

export function tintOf({ color }: ResultLook): CSSProperties | undefined {
  return color ? { ...legible(groupStyle(color)) } : undefined
}

export function absenceNote({ userID }: ResultLook): string {
  return userID ? absenceInfo.getTooltip(userID) : ''
}
