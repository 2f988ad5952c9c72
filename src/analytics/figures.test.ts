import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { getCompletion } from './completion/completion'
import PeriodReports from './reports/period/PeriodReports.vue'
import WorkStatistic from './statistic/housekeeping/WorkStatistic.vue'

afterEach(() => vi.unstubAllGlobals())

it('asks for the checklists of all kinds, and for no housekeeping that it does not know', async () => {
  const requests = fakeServer(() => ({ success: true, result: [] }))
  await getCompletion([1], {})
  mount(WorkStatistic, { props: { inputs: { type: 'guests' } } })
  await flushPromises()
  expect(requests).toMatchObject([{ body: { zubs: [1], types: [] } }])
})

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
  await vi.waitFor(() => expect(screen.findAll('.item-row, .list-row').length).toBeGreaterThan(0))
  for (const name of ['Boiler', 'Linen']) expect(screen.text().includes(name)).toBe(names.includes(name))
})
