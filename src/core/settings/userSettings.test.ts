/*
 * Runs the settings store against a fake server, checking both what callers get and what is sent.
 * The tests share one store and one member, so what one test loads is still held in the next until
 * another read replaces it.
 */
import { expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import { savedFiltersOf } from './savedFiltersOf'
import { userSettings } from './userSettings'

/**
 * Record 2 is a list style marked as default: unfiltered, it would stand between 'Mine' and
 * 'Open'.
 */
const complaints = [
  { ID: '1', title: 'Open', settings: { filters: {} }, default: '0' },
  { ID: '2', title: 'Default setting for listStyle', settings: { listStyle: 'compact' }, default: '1' },
  { ID: '3', title: 'Mine', settings: { filters: {} }, default: '1' },
]
const titles = () => savedFiltersOf('complaints').map((record) => record.title)

test('saved filters come default first, without the list style, and outlast a failed refresh', async () => {
  fakeServer(() => ({ success: true, settings: { complaints } }))
  await userSettings.refresh()
  expect(titles()).toEqual(['Mine', 'Open'])

  // `refresh` catches the failed read and resolves, so the same order must come from the settings
  // held before.
  fakeServer(() => new Response('', { status: 500 }))
  await userSettings.refresh()
  expect(titles()).toEqual(['Mine', 'Open'])
})

test('a save names the member and sends empty IDs as null; a refusal is a failure', async () => {
  userCore.update({ ID: 5 })
  const requests = fakeServer(() => ({ success: false }))
  await expect(
    userSettings.setSettingsFor({ module: 'home', title: '', settings: [], default: true }),
  ).rejects.toThrow()
  // The member supplies `userID`; the other two IDs were left out and default to null.
  const sent = {
    settingID: null,
    userID: 5,
    zubID: null,
    module: 'home',
    title: '',
    settings: [],
    default: true,
  }
  expect(requests[0]?.body).toEqual(sent)
})

test('a new name whose answer was lost shows once the filters can be read', async () => {
  const settings = { complaints: [{ ...complaints[0], title: 'Newest' }] }
  fakeServer(({ path }) => {
    if (path.startsWith('user/saveUserSettings')) throw new TypeError('Failed to fetch')
    return { success: true, settings }
  })
  const setting = { settingID: 1, module: 'complaints', title: 'Newest', settings: {}, default: 0 as const }
  await expect(userSettings.setSettingsFor(setting)).rejects.toThrow()
  // The failed save starts a refresh without awaiting it, so the title arrives after the
  // rejection.
  await vi.waitFor(() => expect(titles()).toEqual(['Newest']))
})
