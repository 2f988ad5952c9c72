import { computed, shallowRef, watch } from 'vue'
import type { LocationQueryRaw } from 'vue-router'
import { dayOf, today } from '@/common/housekeeping/day'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { appHistory } from '@/core/navigation/appHistory'
import { paramsOf, routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { chosenDay, inAddress } from '@/lib/dates/chosenDay'
import { toDate } from '@/lib/dates/stamps'
import { parseId } from '@/lib/wire'
import { getDefaultZub, getHousekeepingZubs } from './access'
import { selection } from './selection'

/** Changes the screen's query without leaving a step for Back to return to. */
export async function patchAddress(changes: LocationQueryRaw): Promise<void> {
  const replaced = router.currentRoute.value.fullPath
  await routeParams.patchQuery(changes)
  appHistory.forgetReplaced(replaced)
}

/** The day and zub of a screen. The address is their one source. A zub that it lacks is filled in, and without a day it shows today. */
export function useDayAndZub(type: BasicSettingsType) {
  const { path } = router.currentRoute.value
  const isShown = () => router.currentRoute.value.path === path

  // Frozen when the screen is left, so that it does not answer to the next screen's address.
  const params = shallowRef(routeParams.all())
  watch(router.currentRoute, (route) => isShown() && (params.value = paramsOf(route)), { flush: 'sync' })

  const housekeepingZubs = computed(() => getHousekeepingZubs(type))
  const zub = computed(() => {
    const wanted = [parseId(params.value.selectedZub), selection.zubID, getDefaultZub(type)]
    const zubs = housekeepingZubs.value
    return wanted.map((ID) => zubs.find((zub) => zub.ID === ID)).find(Boolean) ?? zubs[0]
  })
  const selectedZub = computed(() => zub.value?.ID ?? 0)
  const chosen = computed(() => {
    const asked = parseId(params.value.day)
    return asked && toDate(asked) ? chosenDay(dayOf(asked)) : undefined
  })
  const day = computed(() => chosen.value ?? today())

  watch(
    [params, selectedZub, chosen],
    ([named, zubID, day]) => {
      const isSound = named.day === day?.toString() && parseId(named.selectedZub) === zubID
      if (zubID && !isSound && isShown()) void patchAddress({ day, selectedZub: zubID })
    },
    { immediate: true },
  )

  return {
    /** The parameters of the screen's own address. */
    params: computed(() => params.value),
    housekeepingZubs,
    /** 0 while the rights load, and when the member may read the work of no zub. */
    selectedZub,
    day,
    notToday: computed(() => day.value !== today()),
    setDay: (day: number) => patchAddress({ day: inAddress(dayOf(day)) }),
    setSelectedZub: (zubID: number) => patchAddress({ selectedZub: zubID }),
  }
}
