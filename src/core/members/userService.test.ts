/*
 * Checks which look-ups cost a request and which are answered from the zubs' entries or from
 * records loaded earlier. Each test logs in to a fresh app with a table of canned answers, and
 * some change that table later to give the next request a different answer.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it } from 'vitest'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'

beforeEach(() => localStorage.clear())

/**
 * The ID is text here, and `toUser` makes it a number. The batch loader finds the answer by
 * numeric ID, so without that step the member would count as unknown.
 */
const member = (ID: number, name: string, more = {}) => ({
  users: [{ ID: String(ID), name, homezubID: 5, ...more }],
})

async function setUp(server: Record<string, unknown>) {
  const app = await freshApp(server)
  await app.logIn()
  return { ...app, ...(await import('./userService')) }
}

it('fills a placeholder in every zub, keeping what each zub says about the member', async () => {
  const { userService, zubs, user, requestsTo } = await setUp({
    'user/multiple.json': member(8, 'Ben', { position: '""Chef" de Rang', isActivated: 0 }),
  })
  // Both look-ups fall into one batch window, hence the single request below. In the position each
  // run of quotes becomes one apostrophe, so the two before Chef shrink to one.
  expect(await Promise.all([userService.getUserName(8), userService.getUserPosition(8)])).toEqual([
    'Ben',
    "'Chef' de Rang",
  ])
  // The answer said `isActivated: 0`, yet the zub's own 1 has to survive the merge.
  expect(await userService.getUser(8, 5)).toMatchObject({ name: 'Ben', isActivated: 1, isExternal: true })
  expect(requestsTo('user/multiple.json')).toHaveLength(1)

  user.updateUser({ ID: 8, name: 'Benno', homezubID: 5 })
  expect(zubs.getUser(8, 2)).toMatchObject({ name: 'Benno', isExternal: undefined })
})

it('loads a member again after the session was assembled anew', async () => {
  const server = { 'user/multiple.json': member(8, 'Ben') }
  const { userService, user } = await setUp(server)
  await userService.getUser(8)
  server['user/multiple.json'] = member(8, 'Benno')
  // The new session brings the placeholders back. `peekUser` then falls back to the last loaded
  // record, while `getUserName` meets the placeholder and asks the server again.
  await user.initSession(user.get())

  expect(userService.peekUser(8)?.name).toBe('Ben')
  expect(await userService.getUserName(8)).toBe('Benno')
})

it('keeps answering for a member whom no zub lists', async () => {
  const { userService, requestsTo } = await setUp({ 'user/multiple.json': member(50, 'Cleo') })
  // The second look-up starts after the first has finished, so it is answered from the loaded
  // record and not by a shared batch.
  expect([await userService.getUserName(50), await userService.getUserName(50)]).toEqual(['Cleo', 'Cleo'])
  expect(requestsTo('user/multiple.json')).toHaveLength(1)
})

it('gives a member who has just joined an entry of their own in each zub', async () => {
  const server: Record<string, unknown> = { 'user/multiple.json': member(50, 'Cleo') }
  const { userService, zubs } = await setUp(server)
  const zub2user = {
    2: [{ userID: '50', isActivated: '0' }],
    5: [{ userID: '50', isActivated: '1', states: 'external' }],
  }
  server['zub2user.json'] = { success: true, zub2user }
  await userService.getUser(50)
  // `getUser` does not wait for the new entries to be put into the zubs.
  await flushPromises()

  expect(zubs.getUser(50, 2)).toEqual({ ID: 50, name: 'Cleo', homezubID: 5, isActivated: 0 })
  expect(zubs.getUser(50, 5)).toMatchObject({ isActivated: 1, isExternal: true })
})

it.each([
  ['a dropped connection', noNetwork],
  ['a foreign answer', {}],
  ['a refusal', { success: false }],
])('asks again after %s, but not for a member whom the server does not know', async (_, fault) => {
  const server: Record<string, unknown> = { 'user/multiple.json': fault }
  const { userService, requestsTo } = await setUp(server)
  // A failed request is not remembered, so the next look-up asks again. An answer without the
  // member is remembered, and the third look-up rejects without a request: two in all.
  expect(await userService.getUserName(50)).toBe('Unknown user')
  server['user/multiple.json'] = { users: [] }
  await expect(userService.getUser(50)).rejects.toThrow('ID: 50. Error:"User not found in backend"')
  await expect(userService.getUser(50)).rejects.toThrow('Error:"User not found"')
  expect(requestsTo('user/multiple.json')).toHaveLength(2)
})
