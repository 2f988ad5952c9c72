import { toNumber } from '@/lib/wire'
import type { Filters } from '@/shell/list/filters/filters'

/** The hidden calendars in the form in which the filter sheet takes them. */
export const toHiddenText = (IDs: readonly number[]): string | undefined => IDs.join() || undefined

export const hiddenIn = ({ hiddenCalendars }: Filters): number[] =>
  hiddenCalendars?.split(',').map(toNumber) ?? []
