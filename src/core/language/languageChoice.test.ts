/*
 * Logs a member in against prepared answers and checks which proposed language wins. An empty id
 * is not proposed at all, and one without a catalogue is passed over, so the zub's language takes
 * its place.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { anna, freshApp, session } from '@/core/session/testing/freshApp'

beforeEach(() => localStorage.clear())

const swahili = 'sw_TZ.utf8.quivora'
const vorlane = 'en_US.utf8.vorlane'

it.each([
  { member: swahili, zub: vorlane, chosen: swahili },
  { member: 'sw_TZ/utf8.quivora', zub: vorlane, chosen: swahili },
  { member: '', zub: vorlane, chosen: vorlane },
  { member: '../../evil', zub: vorlane, chosen: vorlane },
  { member: '', zub: '', chosen: 'en_US.utf8.quivora' },
])('chooses $chosen for the member $member in the zub $zub', async ({ member, zub, chosen }) => {
  const { logIn, rootBus, user } = await freshApp({
    'user/json-login': { ...session, user: { ...anna, language: member } },
    'zub/current.json': { success: true, zub: { ID: 5, language: zub } },
  })
  const changed = vi.fn()
  rootBus.on('language_changed', changed)
  await logIn()
  // The first use of a catalogue generates it from the sources.
  await vi.waitFor(() => expect(user.getLanguage()).toBe(chosen), 20_000)

  // Choosing again with the same candidates must not announce the language a second time, hence a
  // single call for both choices.
  await user.updateCurrentLanguage()
  expect(changed.mock.calls).toEqual([[chosen]])
})
