/*
 * Builds the display strings of a member's record from those parts that are filled in, so a
 * missing title or position leaves no stray separator.
 */
import type { UserRecord } from '@/core/members/records'

export function nameWithTitles({ name, titlePrefix, titleSuffix, hideTitles }: UserRecord): string {
  return hideTitles ? name : [titlePrefix, name, titleSuffix].filter(Boolean).join(' ')
}

export function jobOf({ position, department }: UserRecord): string {
  return [position, department].filter(Boolean).join(' · ')
}

export function shownEmail({ email, hideEmail }: UserRecord): string {
  return !email || hideEmail || email === 'N/A' ? '' : email
}
