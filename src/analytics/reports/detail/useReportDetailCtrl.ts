import { Pause, Pencil, Play, Trash2 } from 'lucide'
import { computed, proxyRefs } from 'vue'
import { useLoad } from '@/core/http/useLoad'
import { useAction } from '@/core/errors/useAction'
import { appHistory } from '@/core/navigation/appHistory'
import { routeParams } from '@/core/navigation/routeParams'
import { rights } from '@/core/rights/rights'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import type { DetailStep } from '@/shell/detail/detailStep'
import { useScreen } from '@/shell/screen/useScreen'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { openScheduleForm } from '../openScheduleForm'
import { reportApi } from '../reportApi'
import type { ReportScheduleRecord } from '../schedule'
import { useReportTypes } from '../useReportTypes'

async function deleteReport({ ID }: ReportScheduleRecord): Promise<void> {
  const isSure = await askToConfirm({
    headline: t('Delete schedule report', 'report'),
    text: t('Really want to delete this schedule report?', 'report'),
    cancel: t('Cancel', 'report'),
    confirm: t('Delete', 'report'),
    danger: true,
  })
  if (!isSure) return
  await reportApi.deleteReport(ID)
  await appHistory.leaveTo('/reports')
}

/** One schedule with its last runs. */
export function useReportDetailCtrl() {
  const reportID = routeParams.id('ID') ?? 0
  const zubID = zubGlobals.zub?.ID ?? 0
  const types = useReportTypes()

  const load = useLoad(async () => {
    const schedule = await reportApi.reportSchedulerDetail(reportID)
    rootBus.emit('itemUpdated', schedule)
    return schedule
  })
  const runs = useLoad(() => reportApi.reportQueueHistory(zubID, reportID))
  const schedule = load.data

  const module = computed(() => schedule.value && types.typeOf(schedule.value.reportType)?.accessedType)
  const allowReportZub = computed(() => rights.hasAccess(zubID, module.value ?? '', 'report'))

  const editing = useAction(async () => {
    if (await openScheduleForm({ reportID })) await load.reload()
  })
  const pausing = useAction(async ({ isPaused }: ReportScheduleRecord) => {
    await reportApi.pauseReport(reportID, isPaused ? 'active' : 'paused')
    await load.reload()
  })
  const deletion = useAction(deleteReport)

  const steps = computed((): DetailStep[] => {
    const shown = schedule.value
    if (!shown || !allowReportZub.value) return []
    return [
      { label: t('Edit', 'report'), icon: Pencil, isNext: true, run: () => editing.run() },
      {
        label: shown.isPaused ? t('Resume', 'report') : t('Pause', 'report'),
        icon: shown.isPaused ? Play : Pause,
        busy: pausing.isBusy.value,
        run: () => pausing.run(shown),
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
          run: () => schedule.value && deletion.run(schedule.value),
        },
    ],
  }))

  return proxyRefs({ schedule, load, runs, steps, captionOf: types.captionOf })
}
