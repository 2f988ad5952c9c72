/*
 * Tests useHousekeepingScreen against a fresh app with canned answers: how it settles zub and day,
 * when it reads the set-up state and what a failed read leads to. Each test goes through bind,
 * which logs in and opens the address before it starts the composable, since that takes its path
 * and parameters from the current route.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope } from 'vue'
import { freshApp } from '@/core/session/testing/freshApp'
import './useHousekeepingScreen'

const SETUP = 'housekeeping/getSetupState.json'
/**
 * Local midnight in seconds, the form in which the screen keeps a day.
 */
const day = new Date(2024, 2, 5).getTime() / 1000

async function bind(address: string, rights: object, setup?: Response) {
  localStorage.clear()
  const products = ['housekeeping']
  const app = await freshApp({
    'zub.json': {
      success: true,
      zubs: { 2: { ID: 2, name: 'A', products }, 5: { ID: 5, name: 'B', products } },
    },
    'user/rightInfo.json': { success: true, rights },
    [SETUP]: setup ?? { success: true, oneTimeSetupSteps: [], dailySetupSteps: [], defaultColors: {} },
  })
  await app.logIn()
  await app.router.push(address)
  const { useHousekeepingScreen } = await import('./useHousekeepingScreen')
  // The composable's watchers need an owner that can stop them when the test ends.
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const screen = scope.run(() => useHousekeepingScreen('housekeeping'))
  if (!screen) throw new Error('The scope has ended')
  return { ...app, screen }
}

it('moves to a readable zub, and says so in the address', async () => {
  // Zub 2 exists but carries no right, so the choice falls to 5. The extra 3600 seconds make it
  // one o'clock; the address must come back with the start of the day.
  const address = `/housekeeping?selectedZub=2&day=${day + 3600}`
  const { screen, router, requestsTo } = await bind(address, { 5: { housekeeping: { read: 1 } } })
  await vi.waitFor(() => expect(screen.setup.value).toBeDefined())

  expect(router.currentRoute.value.query).toEqual({ selectedZub: '5', day: String(day) })
  expect(requestsTo(SETUP).map(({ body }) => body)).toEqual([
    { day: '05.03.2024', zubID: 5, type: 'housekeeping' },
  ])

  // Once the path differs, the screen keeps its last parameters: day=1 is neither taken over nor
  // rewritten.
  await router.push('/tasks?day=1')
  expect([screen.day.value, router.currentRoute.value.fullPath]).toEqual([day, '/tasks?day=1'])
})

it('asks for nothing when no zub is readable', async () => {
  // With no rights selectedZub stays 0, which holds back both the set-up request and the filling
  // in of the address.
  const { screen, router, requestsTo } = await bind('/housekeeping', {})
  await vi.waitFor(() => expect(screen.hasNoZub.value).toBe(true))
  expect([requestsTo(SETUP), router.currentRoute.value.query]).toEqual([[], {}])
})

it('tells of a set-up state that could not be read', async () => {
  // The status 500 makes the load fail, and its onFailure opens the dialog.
  await bind('/housekeeping', { 5: { housekeeping: { read: 1 } } }, new Response('', { status: 500 }))
  const { dialogs } = await import('@/ui/dialogs/dialogs')
  await vi.waitFor(() => expect(dialogs.stack).toHaveLength(1))
})
