import { readonly, ref } from 'vue'
import { today } from '@/common/housekeeping/day'
import { rootBus } from '@/lib/rootBus'

/** For a screen that may stay open overnight: `renew` it with each load, so that the old day no longer shows as today. */
export function useToday() {
  const day = ref(today())
  const renew = () => void (day.value = today())
  rootBus.on('readAnew', renew)
  return { today: readonly(day), renew }
}
