/*
 * Drives the screen of one scheduled report: it loads the schedule and its past runs separately
 * and offers to edit, pause or delete it. The type of the loaded schedule names the module whose
 * report right is checked, so these actions appear only once the schedule is there and the right
 * is granted. `useScheduleActions` carries them out, with the reload, the question and the way out
 * given from here.
 */
import { Pause, Pencil, Play, Trash2 } from 'lucide'
import { computed, proxyRefs } from 'vue'
import { useLoad } from '@/core/http/useLoad'
import { appHistory } from '@/core/navigation/appHistory'
import { routeParams } from '@/core/navigation/routeParams'
import { rights } from '@/core/rights/rights'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import type { DetailStep } from '@/shell/detail/detailStep'
import { useScreen } from '@/shell/screen/useScreen'
import { reportApi } from '../reportApi'
import { useReportTypes } from '../useReportTypes'
import { useScheduleActions } from '../useScheduleActions'

/** One schedule with its last runs. */
export function useReportDetailCtrl() {
  const reportID = routeParams.id('ID') ?? 0
  const zubID = zubGlobals.zub?.ID ?? 0
  const types = useReportTypes()

  const load = useLoad(async () => {
    const schedule = await reportApi.reportSchedulerDetail(reportID)
    // Sent after a reload too, so that whoever listens on the bus gets the fresh schedule.
    rootBus.emit('itemUpdated', schedule)
    return schedule
  })
  const runs = useLoad(() => reportApi.reportQueueHistory(zubID, reportID))
  const schedule = load.data

  // Undefined until the schedule has arrived and its type is found.
  const module = computed(() => schedule.value && types.typeOf(schedule.value.reportType)?.accessedType)
  const allowReportZub = computed(() => rights.hasAccess(zubID, module.value ?? '', 'report'))

  const { edit, pause, remove } = useScheduleActions({
    reload: load.reload,
    // A function, so the texts are translated when it is called, not when the screen is set up.
    question: () => ({
      headline: t('Delete schedule report', 'report'),
      text: t('Really want to delete this schedule report?', 'report'),
      cancel: t('Cancel', 'report'),
      confirm: t('Delete', 'report'),
    }),
    leave: () => appHistory.leaveTo('/reports'),
  })

  const steps = computed((): DetailStep[] => {
    // The constant keeps the check valid inside the closures below, which act on the schedule
    // whose state the label shows.
    const shown = schedule.value
    if (!shown || !allowReportZub.value) return []
    return [
      { label: t('Edit', 'report'), icon: Pencil, isNext: true, run: () => edit.run(shown) },
      {
        label: shown.isPaused ? t('Resume', 'report') : t('Pause', 'report'),
        icon: shown.isPaused ? Play : Pause,
        busy: pause.isBusy,
        run: () => pause.run(shown),
      },
    ]
  })

  useScreen(() => ({
    title: t('Report', 'report'),
    back: true,
    menu: [
      schedule.value &&
        allowReportZub.value && {
          label: t('Delete', 'report'),
          icon: Trash2,
          danger: true,
          // Reads the schedule again when tapped, since the check above does not reach into the
          // closure.
          run: () => schedule.value && remove.run(schedule.value),
        },
    ],
  }))

  // Refs are unwrapped on access, so destructuring the result would copy the values of that
  // moment.
  return proxyRefs({ schedule, load, runs, steps, captionOf: types.captionOf })
}
