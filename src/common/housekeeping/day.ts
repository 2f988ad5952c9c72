import { getDayStart, getToday } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'

/** Screens and addresses name a day by the Unix seconds of its local midnight. */
export const toDay = (date: Date): number => toStamp(getDayStart(new Date(date)))

export const dayOf = (stamp: number): number => toDay(new Date(stamp * 1000))

export const today = (): number => toStamp(getToday())
