/*
 * Runs the app twice on the same localStorage, with another member cleaning the second time, and
 * checks whose work times are requested. The first run leaves a kept day behind; the second must
 * end up asking for the member from the server's answer.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope } from 'vue'
import { freshApp } from '@/core/session/testing/freshApp'
import '../../binding/useHousekeepingScreen'
import './useWorkDay'

const TIMES = 'workTime/workTimeAll.json'

/** A run of the app, in which this member cleans. */
async function open(userID: number) {
  const products = ['housekeeping']
  const app = await freshApp({
    'zub.json': { success: true, zubs: { 5: { ID: 5, name: 'B', products } } },
    'user/rightInfo.json': { success: true, rights: { 5: { housekeeping: { read: 1 } } } },
    'housekeeping/getSetupState.json': {
      success: true,
      oneTimeSetupSteps: [],
      dailySetupSteps: [],
      defaultColors: {},
    },
    'housekeeping/workSections.json': { workSections: [] },
    'housekeeping/works.json': { workList: [{ ID: 1, userID }] },
    'work-units': { workUnits: [] },
    'housekeeping/workStatusChange.json': { success: true, workStatusChanges: [] },
    [TIMES]: { result: {} },
  })
  await app.logIn()
  await app.router.push('/housekeeping/overview')
  const { useHousekeepingScreen } = await import('../../binding/useHousekeepingScreen')
  const { useWorkDay } = await import('./useWorkDay')
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  scope.run(() => useWorkDay(useHousekeepingScreen('housekeeping')))
  // A function, so that each retry of waitFor sees the requests made by then.
  return () => app.requestsTo(TIMES).map(({ body }) => body)
}

it('asks for the breaks of those who work by now, not of those on the day that the phone has kept', async () => {
  localStorage.clear()
  const before = await open(7)
  await vi.waitFor(() => expect(before().at(-1)).toMatchObject({ users: [7] }))
  // The second run needs member 7's day in storage; without this wait it could start with nothing
  // kept and prove nothing.
  await vi.waitFor(() => expect(Object.keys(localStorage).join()).toContain('housekeeping/overview'))
  const after = await open(8)
  // Just the last request counts, as an earlier one may still name member 7 from the kept day.
  await vi.waitFor(() => expect(after().at(-1)).toMatchObject({ users: [8] }))
})
