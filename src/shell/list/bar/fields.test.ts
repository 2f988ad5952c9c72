/*
 * Checks which chips `activeFilters` gives for a bar with a choice, a flag and a period, each case
 * laid over the defaults.
 */
import { expect, test } from 'vitest'
import type { BarConfig } from './barConfig'
import { activeFilters } from './fields'

const defaults = { showDone: '0' }
const bar: BarConfig = {
  filters: [
    {
      kind: 'choice',
      key: 'state',
      label: 'State',
      options: [
        { label: 'Not finished', also: { showDone: 0 } },
        { label: 'All states', also: { showDone: 1 } },
        { label: 'Done', value: 'done' },
      ],
    },
    { kind: 'flag', key: 'unreadOnly', label: 'Unread' },
    { kind: 'period', label: 'Period' },
  ],
}

// `{ state: 'done', showDone: '1' }` gives "Done" because an option is compared only on the keys
// it patches; an unknown state matches no option and falls back to the field's label.
test.each([
  [{}, []],
  [{ showDone: '1' }, ['All states']],
  [{ state: 'done', showDone: '1' }, ['Done']],
  [{ state: 'unknown' }, ['State']],
  [{ unreadOnly: 'false' }, []],
  [{ unreadOnly: 'true', periodEnd: '05.04.2026' }, ['Unread', 'Until 05.04.2026']],
  [{ search: 'tap', state: 'done' }, ['“tap”']],
])('the chips of %o', (filters, labels) => {
  const chips = activeFilters(bar, { defaults, filters: { ...defaults, ...filters }, searchKey: 'search' })
  expect(chips.map(({ label }) => label)).toEqual(labels)
})
