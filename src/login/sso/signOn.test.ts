/*
 * Checks that one and the same token is drawn, stored and put into the address of the identity
 * provider.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { outside } from '@/platform/outside'
import { loginStore } from '../rememberedLogin'
import { redirectToSso } from './signOn'

test('the request token is drawn from the cryptographic source, kept, and sent along', async () => {
  let byte = 0
  // Each draw yields the next multiple of 7 as an index into 36 characters: 7, 14, 21 give "7el",
  // and 42 wraps to 6.
  const source = vi.spyOn(crypto, 'getRandomValues').mockImplementation(() => Uint8Array.of((byte += 7)))
  onTestFinished(() => source.mockRestore())
  const leave = vi.spyOn(outside, 'open').mockReturnValue(true)

  await redirectToSso('https://idp.example/start?origin=app', 'saml', 'anna')
  expect(await loginStore.getItem('authRequestToken')).toBe('7elsz6dkry5cjqx4bipw3ahov2')
  expect(leave.mock.lastCall?.[0]).toContain('&appToken=7elsz6dkry5cjqx4bipw3ahov2&')
})
