import { computed, proxyRefs } from 'vue'
import type { RoutineRecord } from '@/common/housekeeping/setup/setupState'
import { translateWorkStatusToText } from '@/common/housekeeping/status/workStatusTexts'
import { t, tKey } from '@/i18n/lang'
import type { BarHost, ChoiceField } from '@/shell/list/bar/barConfig'
import { parseId } from '@/lib/wire'
import { patchAddress } from '../binding/useDayAndZub'
import type { HousekeepingScreen } from '../binding/useHousekeepingScreen'
import { USUAL_STATUSES, type ListVariant } from './variants'
import type { StatusFilter } from './workListApi'

const keyOf = (routineID: number) => `routine${routineID}`

/**
 * One status of one routine, as the address names them. The filter sheet shows a field per routine, of which one at most is
 * set.
 */
export function useStatusFilter(screen: HousekeepingScreen, variant: ListVariant) {
  const routines = computed(() => screen.routines.value.filter(({ enabled }) => enabled))

  // Without inspection nothing waits for one, and that status would read the same as "done".
  const statusesOf = ({ type }: RoutineRecord) =>
    (variant.statuses[type] ?? USUAL_STATUSES).filter(
      (status) => status !== 'inspection_pending' || screen.defaultInspectionRoutine.value?.enabled,
    )

  // A routine belongs to one zub, so its filter rests while another zub is shown.
  const filter = computed((): StatusFilter | undefined => {
    const { routine: routineID, status } = screen.params.value
    const routine = routines.value.find(({ ID }) => ID === parseId(routineID))
    const workStatus = routine && statusesOf(routine).find((one) => one === status)
    return workStatus && { workStatus, routineID: routine.ID }
  })
  const choose = (picked?: StatusFilter) =>
    patchAddress({ routine: picked?.routineID, status: picked?.workStatus })

  const fields = computed(() =>
    routines.value.map((routine): ChoiceField => ({
      kind: 'choice',
      key: keyOf(routine.ID),
      label: tKey(routine.name, 'housekeeping'),
      options: [
        { label: t('All', 'housekeeping') },
        ...statusesOf(routine).map((workStatus) => ({
          value: workStatus,
          label: translateWorkStatusToText({ workStatus, routineType: routine.type }, screen.owner.value),
        })),
      ],
    })),
  )

  const host: BarHost = {
    defaults: {},
    get filters() {
      return filter.value ? { [keyOf(filter.value.routineID)]: filter.value.workStatus } : {}
    },
    setFilters(patch) {
      const [picked] = routines.value.flatMap((routine) => {
        const workStatus = statusesOf(routine).find((status) => status === patch[keyOf(routine.ID)])
        return workStatus ? { workStatus, routineID: routine.ID } : []
      })
      if (picked || (filter.value && keyOf(filter.value.routineID) in patch)) void choose(picked)
    },
  }

  return proxyRefs({ filter, fields, host, clear: () => choose() })
}
