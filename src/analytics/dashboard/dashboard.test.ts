/*
 * Checks the dashboard's rules without a real server: how stored boards are read, who sees which
 * module, where new ones go, what the catalogue offers and how appointments and tasks are chosen
 * by time. Most cases feed stored records, often with numbers as text as other clients leave them,
 * straight into the functions. Tests that depend on the date set the clock first and give it back
 * at the end. The last one also mounts the edit sheet, to see that a stored range reaches its
 * selection.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { toEventEntry } from '@/calendar/event/eventRecord'
import { fakeServer } from '@/core/http/fakeServer'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { isRecord, toNumber } from '@/lib/wire'
import { boardAccess, type BoardAccess } from './board/boardAccess'
import { toContainer, toModule } from './board/boardRecords'
import EditModuleSheet from './edit/EditModuleSheet.vue'
import { isAllowed } from './board/isAllowed'
import { storedHeight } from './board/moduleHeight'
import { moduleTitle } from './catalogue/moduleTitle'
import { newModuleOf } from './catalogue/newModule'
import { toolPresets } from './catalogue/taskPresets'
import { isEmptyText, parseBoard } from './edit/transfer'
import { comingEvents } from './modules/appointments/comingEvents'
import { listFiltersOf } from './modules/list/listFilters'
import { findListSource } from './modules/list/listSources'
import { periodOfRange } from './modules/statistic/storedInputs'

/**
 * Answers each question about rights the same way, so a case can compare a member with nothing to
 * one with everything. The list of tools stays empty in both.
 */
const everything = (allowed: boolean): BoardAccess => ({
  activateDashboard: () => allowed,
  activateRepairs: () => allowed,
  activateGuestRequests: () => allowed,
  activateCalendar: () => allowed,
  allowEditDashboard: () => allowed,
  allowRepairStats: () => allowed,
  allowGuestStats: () => allowed,
  allowHousekeepingStats: () => allowed,
  toolsWithStatistics: () => [],
})

it('reads the first container, IDs as text and empty records as lists, and passes over what is not there', () => {
  // Module 9 is named in a column but has no record, so it vanishes, while the empty second column
  // stays. Container 8 is ignored because 7 comes first.
  const board = toContainer(
    [{ ID: '7', settings: { columns: [['1', 9], []] } }, { ID: 8 }],
    [{ ID: 1, settings: { moduleType: 'memorized', config: [] } }],
  )
  expect(board).toEqual({
    ID: 7,
    columns: [[{ ID: 1, moduleType: 'memorized', config: {}, columnOptions: [] }], []],
  })
  expect(toContainer([], [])).toBeUndefined()
})

// The third value is what a member without rights sees. The small `repair` must count like
// `REPAIR`, and `complaints` belongs to neither product, so it stays visible.
it.each([
  ['statistics', { options: { tmType: 'REPAIR' } }, false],
  ['statistics', { options: { tmType: 'repair' } }, false],
  ['list', { options: { tmType: 'GUEST' } }, false],
  ['statistics', { type: 'housekeeping-work-statistic-module' }, false],
  ['currentAppointments', {}, false],
  ['statistics', { options: { tmType: 'complaints' } }, true],
  ['memorized', {}, true],
])('without any product and right, shows %s %o: %s', (moduleType, config, isShown) => {
  const module = toModule({ ID: 1, settings: { moduleType, config } })
  expect(isAllowed(module, everything(false))).toBe(isShown)
  expect(isAllowed(module, everything(true))).toBe(true)
  // An unknown module type stays hidden even from a member who may see everything.
  expect(isAllowed({ ...module, moduleType: 'tippUpdate' }, everything(true))).toBe(false)
})

it.each([
  ['the rooms', { type: 'housekeeping-work-statistic-module' }, {}],
  ['the repair orders', {}, { tmType: 'REPAIR' }],
  ['the guest requests', {}, { tmType: 'GUEST' }],
])('counts %s of a hotel only for whoever has the right in that one', (_, config, options) => {
  // The member is in hotel 1, while the access mocked below exists only for hotel 2.
  vi.spyOn(zubGlobals, 'zub', 'get').mockReturnValue({ ID: 1, name: 'City', products: ['housekeeping'] })
  vi.spyOn(user, 'hasProduct').mockReturnValue(true)
  vi.spyOn(rights, 'hasAccess').mockImplementation((zubID) => zubID === 2)
  const ofZub = (zubID?: number) => ({ ...config, options: { ...options, zubID } })
  // Without a `zubID` the present hotel counts, so the first two cases are both hotel 1 and
  // refused. Only the third asks about hotel 2.
  const shown = [undefined, 1, 2].map((zubID) =>
    isAllowed(toModule({ ID: 1, settings: { moduleType: 'statistics', config: ofZub(zubID) } }), boardAccess),
  )
  expect(shown).toEqual([false, false, true])
})

// Text is read as a number, 10 is raised to the minimum of 30, and 0 means that no height is
// stored. `autoHeight` wins over a stored height.
it.each([
  [{ height: '120' }, 120],
  [{ height: 10 }, 30],
  [{ height: 0 }, undefined],
  [{ height: 300, autoHeight: true }, undefined],
])('a module with %o is %s pixels high', (config, height) => {
  expect(storedHeight(config)).toBe(height)
})

it('puts a new statistic where the board or the category wants it', () => {
  const statistic = { type: 'create-done-statistic-module', options: { groupBy: 'auto' }, display: '' }
  const option = { type: 'statistics' as const, statistic, icon: [], display: '' }
  // `groupBy` moves this statistic from column 0 to 1. A category then decides for 2, and the
  // mobile board overrules both with 0.
  expect(newModuleOf(option, undefined).insertColumnIndex).toBe(1)
  expect(newModuleOf(option, undefined, 'statistics').insertColumnIndex).toBe(2)
  expect(newModuleOf(option, 'mobileAppBoard', 'statistics')).toMatchObject({
    insertColumnIndex: 0,
    settings: { moduleType: 'statistics', config: { autoHeight: false } },
  })
})

it('offers a tool twelve statistics, and two more for each further tree', () => {
  const tool = {
    key: 'complaints',
    name: 'Complaints',
    titleListing: 'Complaints',
    titleDetail: 'Complaint',
    baseCtrl: '',
    v2_tasks_type: 'TOOL1',
    productName: '',
    accessedType: 'glitch',
    categoryTreeKey: 'types',
    trees: [{ key: 'types' }, { key: 'causes', label: 'cause' }],
  }
  // Twelve rows, of which two have a `byTree` text, and one further tree: 12 + 2 × 1 = 14.
  const presets = toolPresets(tool)
  expect(presets).toHaveLength(14)
  expect(presets.map(({ display }) => display)).toContain('Count of Complaints by cause')
  expect(presets.map(({ display }) => display)).toContain('% Complaint completion after hours')
})

it('tells an exported board from an empty field and from other texts', () => {
  expect(['<p></p>', '<P class="a"><br /></p> ', ''].every(isEmptyText)).toBe(true)
  expect(isEmptyText('{}')).toBe(false)
  expect(parseBoard('{"columns":[]}')).toEqual({ columns: [] })
  // Broken JSON must not throw, and valid JSON that is no record counts as no board either.
  expect(['{"columns":', 'null', '3'].map(parseBoard)).toEqual([undefined, undefined, undefined])
})

it('shows the appointments that are not over, of the calendars that the module names or the member wants', () => {
  // Without fake timers this changes only the date, not the timers. Neither this text nor those
  // given to `at` name a zone, so they are read as local time and the result is the same in any
  // zone.
  vi.setSystemTime('2024-03-06T10:20')
  const at = (text: string) => new Date(text).getTime() / 1000
  const event = (calendarID: number, start: string, end: string) =>
    toEventEntry({ calendarID, startTime: at(start), endTime: at(end) })
  // Starts and ends at midnight, before the present time, yet must count as not over because it
  // lasts the whole day.
  const today = { ...event(1, '2024-03-06T00:00', '2024-03-06T00:00'), isAllDay: true }
  const events = [
    event(2, '2024-03-07T09:00', '2024-03-07T10:00'),
    today,
    event(1, '2024-03-06T09:00', '2024-03-06T10:00'),
  ]
  const calendarsOf = (chosen: unknown, hidden: number[]) =>
    comingEvents(events, chosen, hidden).map(({ calendarID }) => calendarID)
  // The event that ended at 10:00 is gone, and today's comes before tomorrow's although it was
  // given second.
  expect(calendarsOf([], [])).toEqual([1, 2])
  expect(calendarsOf(null, [2])).toEqual([1])
  // Calendars chosen in the module, here as text, win over those the member hides. An empty choice
  // or null leaves it to the member.
  expect(calendarsOf(['2'], [2])).toEqual([2])
  vi.useRealTimers()
})

const overdue = { dateRange: 'custom', customDateRange: { from: '-180', to: 'now' }, showExpired: true }

it('counts stored ranges from today', () => {
  vi.setSystemTime('2024-03-06T10:20')
  // The period counts today: 6 February to 6 March 2024 is 30 days. It begins the day after the
  // earlier range below ends.
  expect(periodOfRange('30')).toEqual({ start: '06.02.2024', end: '06.03.2024' })
  expect(periodOfRange('-60_-30')).toEqual({ start: '06.01.2024', end: '05.02.2024' })
  expect(periodOfRange(undefined)).toEqual({})
  // 180 days before 6 March 2024 is 8 September 2023. The flag `true` is sent as 1.
  expect(listFiltersOf(overdue)).toMatchObject({
    periodStart: '08.09.2023',
    periodEnd: '06.03.2024',
    showExpired: 1,
  })
  vi.useRealTimers()
})

it('lists as overdue only what is, also behind pages of tasks without a deadline', async () => {
  vi.setSystemTime('2024-03-06T10:20')
  const at = (text: string) => new Date(text).getTime() / 1000
  // The first page holds nothing overdue, so reading must go on. On the second, 7 was due
  // yesterday and 8 twenty minutes ago, its deadline given as text; 9 is due tonight and must be
  // left out.
  const pages = [
    Array.from({ length: 6 }, (_, index) => ({ taskID: index + 1, dayID: 0, deadline: null })),
    [
      { taskID: 7, dayID: 7, deadline: at('2024-03-05T18:00') },
      { taskID: 8, dayID: 8, deadline: String(at('2024-03-06T10:00')) },
      { taskID: 9, dayID: 9, deadline: at('2024-03-06T22:00') },
    ],
  ]
  const requests = fakeServer(({ body }) => {
    // `first` serves as the index of the page. The reader sends back the `next` of the last
    // answer, and `showMore` turns false at the second page, which is why exactly two requests are
    // expected.
    const first = isRecord(body) ? toNumber(body.first) : 0
    return { success: true, events: pages[first], next: first + 1, showMore: first + 1 < pages.length }
  })
  const entries = await findListSource('tasks')?.read(overdue, 'overdue')
  expect(entries?.map(({ key }) => key)).toEqual(['7/7', '8/8'])
  expect(requests).toHaveLength(2)
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('reads what other clients have stored of a module', () => {
  const module = toModule({
    ID: 1,
    settings: {
      moduleType: 'statistics',
      config: { type: 'tm-states-statistic-module', options: { tmType: 'repair', range: 14 } },
    },
  })
  // `range` is no telling option, so 14 does not keep the title from being found, and `repair` is
  // compared without regard to case.
  expect(moduleTitle(module)).toBe('Status repairs')
  // The test page lays nothing out.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      /**
       * The class ignores its callback, so nothing that waits for a size is ever run.
       */
      observe = vi.fn()
      disconnect = vi.fn()
    },
  )
  const sheet = mount(EditModuleSheet, { props: { module, save: vi.fn() } })
  // The stored range is the number 14, whereas the presets write ranges as text; the selection
  // must still find it.
  expect(sheet.find('select').element.selectedOptions[0]?.text).toBe('Last 14 days')
})
