/*
 * Sets up the page that lists report schedules: it loads and pages them, offers filters and sort
 * orders, and gives the screen its title and menu. Answers pass through `toSchedule`, so the page
 * works with read records and not with wire data. The report types load separately; they feed both
 * the filter choices here and the captions that the page looks up through `captionOf`.
 */
import { FileDown } from 'lucide'
import { computed, proxyRefs } from 'vue'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { path } from '@/lib/path'
import { readEach } from '@/lib/wire'
import type { BarConfig } from '@/shell/list/bar/barConfig'
import type { PageAnswer } from '@/shell/list/paging/pages'
import { useList } from '@/shell/list/useList'
import { useScreen } from '@/shell/screen/useScreen'
import { dialogs } from '@/ui/dialogs/dialogs'
import { mayReadReports } from '../../screenAccess'
import type { SchedulesAnswer } from '../reportApi'
import FinishedReports from '../runs/FinishedReports.vue'
import { toSchedule, type ReportScheduleRecord } from '../schedule'
import { useReportTypes } from '../useReportTypes'

const SEARCH_TYPE = 3

/** All schedules that the member may see. */
export function useReportManagementCtrl() {
  const types = useReportTypes()
  const list = useList<ReportScheduleRecord, PageAnswer & SchedulesAnswer>({
    path: '/reports',
    url: 'report/reportSchedulerList',
    // A search replaces the whole query: only the text and the type go out, and whatever else
    // `params` holds is left behind.
    query: (params) => (params.search ? { q: params.search, type: SEARCH_TYPE } : params),
    // An answer without the list gives `undefined` here, which stays distinct from a list that is
    // there but empty.
    entries: ({ reportSchedulerList }) => reportSchedulerList && readEach(reportSchedulerList, toSchedule),
    itemOf: (schedule) => schedule,
    search: { param: 'reportName' },
    open: ({ ID }) => router.push(path`/reports/detail/${ID}`),
    noSingleItem: true,
  })

  // Computed, since the types may arrive after the first render: until then the filter offers just
  // "All".
  const bar = computed((): BarConfig => ({
    filters: [
      {
        kind: 'choice',
        key: 'reportType',
        label: t('Report type', 'report'),
        options: [
          { label: t('All', 'tasks') },
          ...(types.load.data.value ?? []).map(({ key, caption }) => ({ value: key, label: caption })),
        ],
      },
    ],
    sorts: [
      { value: 'nameAsc', label: t('Name ascending', 'report') },
      { value: 'nameDesc', label: t('Name descending', 'report') },
      { value: 'createTimeAsc', label: t('Create time ascending', 'report') },
      { value: 'createTimeDesc', label: t('Create time descending', 'report') },
    ],
  }))

  useScreen(() => {
    const search = list.filters.reportName ?? list.filters.search
    return {
      title: t('Reports', 'reports'),
      subTitle: search ? `${t('Search', 'reports')} "${search}"` : list.filters.filter,
      menu: [
        mayReadReports() && {
          label: t('Finished reports', 'report'),
          icon: FileDown,
          run: () => dialogs.open(FinishedReports, {}),
        },
      ],
    }
  })

  return proxyRefs({ list, bar, captionOf: types.captionOf })
}
