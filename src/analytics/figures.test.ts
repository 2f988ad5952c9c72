/*
 * Mounts statistic and report screens against a fake server and checks what they ask for and what
 * they show. The cases cover a request that must not be sent, the choice of reports by module
 * group, and chart labels that have to follow the language once its texts are there.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { DEFAULT_LANGUAGE, localeLoader } from '@/i18n/localeLoader'
import DataChart from '@/ui/chart/DataChart.vue'
import { getCompletion } from './completion/completion'
import PeriodReports from './reports/period/PeriodReports.vue'
import WorkStatistic from './statistic/housekeeping/WorkStatistic.vue'
import PriorityCountStatistic from './statistic/priority/PriorityCountStatistic.vue'

// Globals stubbed by one test must not reach the next.
afterEach(() => vi.unstubAllGlobals())

it('asks for the checklists of all kinds, and for no housekeeping that it does not know', async () => {
  const requests = fakeServer(() => ({ success: true, result: [] }))
  await getCompletion([1], {})
  mount(WorkStatistic, { props: { inputs: { type: 'guests' } } })
  await flushPromises()
  // The list has to match in length too, so the single entry also proves that the statistic of the
  // unknown type 'guests' sent nothing.
  expect(requests).toMatchObject([{ body: { zubs: [1], types: [] } }])
})

// Boiler belongs to the group named first in each row and Linen to 'rooms'. With no group asked
// for, engineering shows only its own report, while kitchen shows both.
it.each([
  ['engineering', undefined, ['Boiler']],
  ['engineering', 'all', ['Boiler', 'Linen']],
  ['kitchen', undefined, ['Boiler', 'Linen']],
])('with reports of %s, and %s asked for, shows %s', async (moduleGroup, group, names) => {
  const runOf = (reportType: string, reportName: string) => ({ reportType, reportName, schedulerID: 0 })
  fakeServer(({ path }) =>
    path.endsWith('reportTypesList')
      ? { reportTypesList: { a: { moduleGroup, caption: 'A' }, b: { moduleGroup: 'rooms', caption: 'B' } } }
      : {
          reportQueueList: {
            scheduleQueue: [runOf('a', 'Boiler'), runOf('b', 'Linen')],
            scheduleReports: [],
          },
        },
  )
  const screen = mount(PeriodReports, { props: { group, period: {} } })
  await flushPromises()
  // Rows have to be there first, since a check that a name is missing would also pass on an empty
  // screen.
  await vi.waitFor(() => expect(screen.findAll('.item-row, .list-row').length).toBeGreaterThan(0))
  for (const name of ['Boiler', 'Linen']) expect(screen.text().includes(name)).toBe(names.includes(name))
})

it('words the priorities of a chart even if the texts of the language arrive after the figures', async () => {
  fakeServer(() => ({ success: true, res: [{ priority: 'low', createdCount: 2 }] }))
  const global = { stubs: { DataChart: true } }
  const statistic = mount(PriorityCountStatistic, { props: { inputs: { tmType: 'repair' } }, global })
  // The labels are read from the stubbed chart anew on each call, so the last check sees what the
  // same mounted statistic hands over after the language has arrived.
  const labels = () => statistic.getComponent(DataChart).props('labels')
  await vi.waitFor(() => expect(labels()).toEqual(['priority_low']))
  await localeLoader.activate(DEFAULT_LANGUAGE)
  expect(labels()).toEqual(['Low'])
})
