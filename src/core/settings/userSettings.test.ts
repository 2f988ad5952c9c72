import { expect, test } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import { savedFiltersOf } from './savedFiltersOf'
import { userSettings } from './userSettings'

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
  expect(requests.map(({ body }) => body)).toEqual([
    { settingID: null, userID: 5, zubID: null, module: 'home', title: '', settings: [], default: true },
  ])
})
