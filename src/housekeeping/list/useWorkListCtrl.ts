/*
 * Brings together the address, the set-up and the server's answer into the state of the work list.
 * The address parameters decide zubs, order and status, and these make up `query`, from which the
 * list is loaded. The answer is filtered by wording into `listed`, then split by zub and section
 * into `zubs`, from which `nextWork` is picked. Choosing an order, a status or a zub changes the
 * address, and the rest follows from there.
 */
import { computed, proxyRefs, reactive } from 'vue'
import { getWorkDetailUrl, type BasicSettingsType } from '@/common/housekeeping/variant'
import { RefusedError } from '@/core/http/answers'
import { useLoad } from '@/core/http/useLoad'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { keepSame } from '@/lib/collections/keepSame'
import { alert } from '@/shell/screen/alert'
import { patchAddress } from '../binding/useDayAndZub'
import { useHousekeepingScreen } from '../binding/useHousekeepingScreen'
import { useRoutinesRead } from '../binding/useRoutinesRead'
import type { WorkGroupRecord } from '../works/workRecords'
import { useWorkTime } from '../workTime/useWorkTime'
import { nextWorkOf, sectionsOf } from './sections'
import { useClaim } from './useClaim'
import { useStatusFilter } from './useStatusFilter'
import { LIST_VARIANTS } from './variants'
import type { WorkListQuery } from './workListApi'

/** The member's work of one day, in housekeeping or in preventive maintenance. */
export function useWorkListCtrl(type: BasicSettingsType) {
  const variant = LIST_VARIANTS[type]
  const screen = useHousekeepingScreen(type)
  const { day, selectedZub, housekeepingZubs } = screen
  // `oneZub` counts by its presence, not its value: `chooseZub` sets it to 1 or removes it.
  const allZubs = computed(() => screen.params.value.oneZub === undefined)
  /** The selected zub first. */
  const shownZubs = computed(() => {
    // The selected zub is taken from the same list as the others, so it is missing here if that
    // list doesn't hold it.
    const isSelected = ({ ID }: { ID: number }) => ID === selectedZub.value
    const others = allZubs.value ? housekeepingZubs.value.filter((zub) => !isSelected(zub)) : []
    return [...housekeepingZubs.value.filter(isSelected), ...others]
  })
  // The filter needs the zubs on show for its options, and to know whether there is just one: only
  // then can it ask for a single routine.
  const status = useStatusFilter(screen, variant, () => shownZubs.value.map(({ ID }) => ID))
  // IDs of sections, made of zub, member and subject. They come out the same after a reload, so
  // what was hidden stays hidden.
  const hiddenSections = reactive(new Set<string>())
  const sortKey = computed(() => screen.params.value.orderBy ?? variant.sorts()[0]?.value ?? '')

  // Undefined while no zub is selected; the load below then resolves without asking the server.
  const query = computed((): WorkListQuery | undefined => {
    if (!selectedZub.value) return undefined
    return {
      day: day.value,
      zubID: selectedZub.value,
      otherZubs: allZubs.value ? housekeepingZubs.value.map(({ ID }) => ID) : undefined,
      orderBy: sortKey.value,
      status: status.chosen,
    }
  })

  const { defaultHousekeepingRoutine, defaultInspectionRoutine, defaultGuestServiceRoutine } = screen
  // A default routine that isn't set gives an empty array, which `flatMap` drops, so only real IDs
  // remain.
  const reading = useRoutinesRead(() =>
    [defaultHousekeepingRoutine, defaultInspectionRoutine, defaultGuestServiceRoutine].flatMap(
      ({ value: routine }) => routine?.ID ?? [],
    ),
  )
  const list = useLoad(
    (options) => (query.value ? reading(variant.read(query.value), options) : Promise.resolve(undefined)),
    () => JSON.stringify(query.value),
    {
      // Only a refusal raises an alert. Other failures show through `hasFailed` alone.
      onFailure(failure) {
        if (failure instanceof RefusedError) void alert(t('Error loading work!', 'housekeeping'))
      },
    },
  )
  // Nothing until the set-up state, which is read beside the work, has come or failed: it words the statuses.
  const listed = computed<WorkGroupRecord[]>((shown = []) =>
    keepSame((screen.isSettled.value && list.data.value?.filter(status.finds)) || [], shown, ({ ID }) => ID),
  )

  // Gets the list's `reload`, so that work time can have the rows read again.
  const workTime = useWorkTime(screen.basicSettings, list.reload)

  // Set-up, work and work time are asked for side by side; the promise rejects as soon as one of
  // them does.
  const reload = () => Promise.all([screen.retry(), list.askAgain(), workTime.reload()])

  // A zub without work that passes the filter is left out, so no empty heading appears.
  const zubs = computed(() =>
    shownZubs.value
      .map(({ ID, name }) => {
        const works = listed.value.filter(({ zubID }) => zubID === ID)
        return { ID, name, sections: sectionsOf(works, variant.section) }
      })
      .filter(({ sections }) => sections.length),
  )

  const nextWork = computed(() => {
    // In the order of the screen, so among work of equal standing the selected zub's comes first.
    // Hidden sections count too.
    const shown = zubs.value.flatMap(({ sections }) => sections.flatMap(({ works }) => works))
    return screen.notToday.value ? undefined : nextWorkOf(shown, user.get().ID)
  })

  return proxyRefs({
    screen,
    variant,
    status,
    workTime,
    zubs,
    nextWork,
    allZubs,
    sortKey,
    hiddenSections,
    isLoading: computed(() => !screen.isSettled.value || list.isLoading.value),
    hasFailed: computed(() => list.failure.value !== undefined),
    reload,
    showItem: ({ ID }: WorkGroupRecord) => router.push(getWorkDetailUrl(ID, type)),
    acceptWorkPrompt: useClaim(list.reload).run,
    // Choosing the current order again would leave the address as it is, so it reads everything
    // anew instead.
    orderBy: (key: string) => (key === sortKey.value ? reload() : patchAddress({ orderBy: key })),
    // `delete` gives true only if the ID was there, so `add` runs just for a section that was
    // showing.
    toggleSection: (id: string) => hiddenSections.delete(id) || hiddenSections.add(id),
    /** 0 for all of them. */
    chooseZub: (zubID: number) =>
      patchAddress(zubID ? { selectedZub: zubID, oneZub: 1 } : { oneZub: undefined }),
  })
}
