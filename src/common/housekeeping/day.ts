import { readonly, ref } from 'vue'
import { getDayStart } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'
import { rootBus } from '@/lib/rootBus'

/** Screens and addresses name a day by the Unix seconds of its local midnight. */
export const toDay = (date: Date): number => toStamp(getDayStart(new Date(date)))

export const dayOf = (stamp: number): number => toDay(new Date(stamp * 1000))

export const today = (): number => toDay(new Date())

/** For a screen that may stay open overnight: `renew` it with each load, so that the old day no longer shows as today. */
export function useToday() {
  const day = ref(today())
  const renew = () => void (day.value = today())
  rootBus.on('resumeApp', renew)
  return { today: readonly(day), renew }
}
