/*
 * Tests the profile form's data from the server's answer to the payload: absences, days in other
 * time zones, withheld fields, connections and suggested groups. Most cases build on an empty
 * profile and override only what they are about.
 */
import { describe, expect, it, vi } from 'vitest'
import type { GroupRecord } from '@/core/zubs/records'
import { fromUtcDay } from '@/lib/dates/stamps'
import { chosenGroupsOf, connectionChanges, toConnections } from './connections'
import { computeGroupSuggestions } from './groupSuggestions'
import { absenceOf } from './loadProfile'
import { emptyProfile } from './profile'
import { checkAbsence } from './profileChecks'
import { toPayload } from './profilePayload'

/**
 * Unix seconds at the present time of day, moved by whole days; `day(0)` is now and not midnight.
 */
const day = (offset: number) => Math.round(Date.now() / 1000) + offset * 86_400
const group = (ID: number, more: Partial<GroupRecord> = {}): GroupRecord => ({
  ID,
  zubID: 2,
  name: `Group ${ID}`,
  isPublic: 1,
  userCount: 0,
  externalUserCount: 0,
  userStatesCount: {},
  ...more,
})

// An end today still passes, and an absence with neither day is none at all.
it.each([
  [null, null, undefined],
  [day(-1), day(0), undefined],
  [day(1), null, 'Please define an end date.'],
  [null, day(-3), 'Please define a start date.'],
  [day(5), day(2), 'The start date must be smaller than the end date.'],
  [day(5), day(-2), 'The end date must be in the future.'],
])('judges absence %#', (startTime, endTime, text) => {
  expect(checkAbsence({ startTime, endTime })).toBe(text)
})

// The clock stands at noon of 5 March in New York. The server's midnight of that day is 18:00 on 4
// March there, so a plain local reading would be a day early.
it.each([
  ['one to come', '2026-03-10', '2026-03-12', '10.03.2026', '12.03.2026'],
  ['one that ends today', '2026-03-01', '2026-03-05', '01.03.2026', '05.03.2026'],
  ['one that is over', '2026-03-01', '2026-03-04', '', ''],
])('sends the absence back as it came, west of the server too: %s', (_, first, last, start, end) => {
  // Only Date is faked; timers keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-05T17:00Z') })
  vi.stubEnv('TZ', 'America/New_York')
  const [startTime, endTime] = [first, last].map((day) => Date.parse(`${day}T00:00+01:00`) / 1000)
  const absence = absenceOf({ absence: { startTime, endTime } })
  expect(checkAbsence(absence)).toBeUndefined()
  const payload = toPayload(
    { ...emptyProfile(), userID: 2, absence },
    { isAdmin: false, isEmailHidden: false },
  )
  // The absence that ended on 4 March was dropped on loading, so both days go out empty.
  expect(payload).toMatchObject({ absenceStart: start, absenceEnd: end })
  vi.unstubAllEnvs()
  vi.useRealTimers()
})

describe('the payload', () => {
  const access = { isAdmin: false, isEmailHidden: false }

  it('names the stored birthday also west of Greenwich', () => {
    // Midnight UTC of 14 March is 16:00 on the 13th in Los Angeles; the month index 2 is March.
    vi.stubEnv('TZ', 'America/Los_Angeles')
    const birthDate = fromUtcDay(Date.UTC(1968, 2, 14) / 1000)
    expect(toPayload({ ...emptyProfile(), birthDate }, access)).toMatchObject({
      birthDate: '14.03.1968',
      startDate: '',
    })
    vi.unstubAllEnvs()
  })

  it('names substitutes only for a whole absence, and no deleted group', () => {
    // One member, one group and one deleted group, marked by `isPublic` 2, which must not appear
    // in the list.
    const standIn = [{ ID: 3, name: 'Marek', homezubID: 1 }, group(4), group(5, { isPublic: 2 })]
    const payloadFor = (endTime: number | null) =>
      toPayload({ ...emptyProfile(), userID: 2, absence: { startTime: day(0), endTime, standIn } }, access)
    expect(payloadFor(day(1))).toMatchObject({ standInList: ['projectUser_3', 'group_4'] })
    // Without an end the substitutes are left out, although the profile still holds them.
    expect(payloadFor(null)).toMatchObject({ standInList: [], absenceEnd: '' })
  })

  it('holds back what the sender may not see or set', () => {
    // All three values are set, so the expected ones can only come from the payload's own rules.
    const profile = { ...emptyProfile(), email: 'a@b.de', hideTitles: true, isExternal: ['noTasks'] }
    expect(toPayload(profile, { ...access, isEmailHidden: true })).toMatchObject({
      email: 'N/A',
      hideTitles: false,
      isExternal: undefined,
    })
  })
})

it.each([null, undefined, {}])('opens without connections: %j', (connectClearances) => {
  expect(toConnections({ connectClearances, groupsByZub: null }, [3])).toEqual([])
})

it('offers the groups of a connected zub that have a place, and tells what changed', () => {
  // Groups 1 and 3 are full, once as text and once as a number. Null for group 2 is not 0 and
  // counts as a place; group 5 has no entry and is not offered.
  const answer = {
    connectClearances: { 2: { 1: '0', 2: null, 3: 0, 4: 5 } },
    groupsByZub: { 2: [1, 2, 3, 4, 5].map((ID) => group(ID)) },
  }
  // The default fails the test if there is no connection, and spares the lines below a check for
  // undefined.
  const [connection = expect.unreachable()] = toConnections(answer, [3, 4])
  // Group 3 is full but stays on offer because the member is in it.
  expect(connection.offered.map(({ ID }) => ID)).toEqual([2, 3, 4])
  const stored = chosenGroupsOf([connection])
  // From the stored 3 and 4 to the chosen 2 and 4: 2 is added, 3 is removed.
  expect(connectionChanges({ ...connection, chosen: [group(2), group(4)] }, stored)).toEqual({
    groups: [2, 4],
    addedGroups: [2],
    removedGroups: [3],
  })
})

it('suggests living groups by their tag words', () => {
  const meta = { tagList: '["Night"]' }
  // Group 2 is already chosen, 3 is deleted and the tags of 4 are broken JSON, which leaves 1.
  const groups = [
    group(1, { meta }),
    group(2, { meta }),
    group(3, { meta, isPublic: 2 }),
    group(4, { meta: { tagList: '[' } }),
  ]
  expect(computeGroupSuggestions(groups, [group(2)], 'NIGHT auditor').map(({ ID }) => ID)).toEqual([1])
})
