/*
 * Checks how a list's filters are turned into a stored payload and back, and how the period's two
 * days are kept in order. The cases share `view` and `rules`; those that store the period add
 * `withPeriod`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { applyPatch } from './filters'
import { movePeriod, withDates } from './period'
import { fromPayload, toPayload } from './savedPayload'

const view = {
  filters: {
    filter: 'my',
    showDone: '0',
    userID: '12',
    q: 'tap',
    periodStart: '18.03.2026',
    periodEnd: '01.04.2026',
  },
  sectionsHidden: ['Later'],
  listStyle: 'compact',
}
/**
 * `showDone` becomes a boolean as a listed flag, `userID` a number because its key ends in "ID",
 * and `q` is left out by `except`.
 */
const stored = { filter: 'my', showDone: false, userID: 12, listStyle: 'compact' }
const rules = { module: 'tasks', flags: ['showDone'], except: ['q'] }

afterEach(() => vi.useRealTimers())

test('the period is stored as days from today, across a change of the clocks, and moves with the day', () => {
  // Fixing the clock at 1 April makes 18 March day -14 and 1 April day 0.
  vi.useFakeTimers({ now: new Date(2026, 3, 1, 15) })
  const payload = toPayload({ ...rules, withPeriod: true }, view)
  expect(payload).toEqual({ filters: stored, sectionsHidden: ['Later'], timespanStart: -14, timespanEnd: 0 })

  const loaded = fromPayload({ ...rules, withPeriod: true }, payload)
  expect(loaded).toEqual({
    filters: { filter: 'my', showDone: 0, userID: 12, periodStart: '-14d', periodEnd: '0d' },
    sectionsHidden: ['Later'],
  })
  // One day later the same "-14d" and "0d" resolve to 19 March and 2 April.
  vi.setSystemTime(new Date(2026, 3, 2))
  const period = { periodStart: '19.03.2026', periodEnd: '02.04.2026' }
  expect(withDates(applyPatch({}, loaded.filters))).toMatchObject(period)
})

test('a list without a stored period saves its other filters only', () => {
  expect(toPayload(rules, view)).toEqual({ filters: stored })
})

test.each([null, 'text', { filters: [] }, { filters: { user: [], category: { ID: 1 }, state: null } }])(
  'the payload %j sets no filter',
  (payload) => expect(fromPayload(rules, payload)).toEqual({ filters: {} }),
)

test('a start after the end takes the end along', () => {
  expect(movePeriod(view.filters, 'periodStart', new Date(2026, 3, 5))).toEqual({
    periodStart: '05.04.2026',
    periodEnd: '05.04.2026',
  })
})
