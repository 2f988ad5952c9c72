/*
 * Tests the loading of a single work against a simulated server: reloads that overlap, failures,
 * the set-up of another zub and changed rights. Each test opens the work through the same helper
 * and then alters the server's answers before it triggers the next request. What counts is the
 * data left on show and the requests that were sent.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope } from 'vue'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'
import { wireWork } from './testing'
import './useWorkItem'

const DETAILS = 'housekeeping/work/details'
const SETUP = 'housekeeping/getSetupState.json'
const found = (fields = {}) => ({ success: true, work: wireWork(fields) })

/**
 * Logs in to a fresh app and returns once the first load has ended, so the tests begin with a
 * settled state.
 */
async function open(answer: unknown) {
  localStorage.clear()
  // Returned to the tests as well, which replace single entries to change what later requests get.
  const server: Record<string, unknown> = {
    'user/rightInfo.json': { success: true, rights: {} },
    [SETUP]: {
      success: true,
      oneTimeSetupSteps: [],
      dailySetupSteps: [],
      defaultColors: {},
    },
    [DETAILS]: answer,
  }
  const app = await freshApp(server)
  await app.logIn()
  // Imported only after the app has been set up and logged in, so that the module is not asked for
  // before its session exists.
  const { useWorkItem } = await import('./useWorkItem')
  const { DETAIL_VARIANTS } = await import('./variants')
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const load = scope.run(() => useWorkItem(1, DETAIL_VARIANTS.housekeeping))
  if (!load) throw new Error('The scope has ended')
  await vi.waitUntil(() => !load.isLoading.value)
  return { ...app, ...load, server, scope }
}

it('has the latest on show when a reload ends, also one that another has overtaken', async () => {
  const { server, reload, data } = await open(found())
  // Holds both requests open, so that the test decides when and in which order they are answered.
  const answers: ((body: unknown) => void)[] = []
  server[DETAILS] = () => new Promise((resolve) => answers.push(resolve))
  const overtaken = reload().then(() => data.value?.work.workStatus)
  void reload()
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  // The overtaken reload gets its answer first, but its promise must not end on 'paused': by then
  // the later answer has to be in place.
  answers[0]?.(found({ workStatus: 'paused' }))
  answers[1]?.(found({ workStatus: 'done' }))
  expect(await overtaken).toBe('done')
})

it('keeps the work without a network, and logs nothing of the session', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const { server, reload, data, failure } = await open(found())
  const { absenceOf } = await import('@/core/http/meansNotFound')

  server[DETAILS] = noNetwork
  await reload()
  // A lost connection is no absence: the failure gives no reason for one, and the work read before
  // stays.
  expect([data.value?.work.ID, absenceOf(failure.value)]).toEqual([1, undefined])

  server[DETAILS] = () => Response.json({ error: 'gone' }, { status: 404 })
  await reload()
  expect(absenceOf(failure.value)).toBe('gone')
  // Pins the whole message, which holds the status and the body of the answer and nothing else.
  expect(log).toHaveBeenLastCalledWith('Work not found! ____ {"status":404,"data":{"error":"gone"}}')
})

it("shows the work once its own zub's set-up is there", async () => {
  const { requestsTo } = await open(found({ zubID: 2 }))
  // The work belongs to zub 2, so a second set-up is requested after the one for zub 5.
  expect(requestsTo(SETUP).map(({ body }) => body)).toMatchObject([{ zubID: 5 }, { zubID: 2 }])
  const { qvFinishSetup } = await import('@/common/housekeeping/qvFinishSetup')
  expect(qvFinishSetup.stateOf({ zubID: 2 })).toBeDefined()
})

it('reads anew when the rights have changed, but not when they come again', async () => {
  const { server, data, requestsTo } = await open(found())
  const { rights } = await import('@/core/rights/rights')
  // Brings the same empty rights again, which must not cause a reading.
  await rights.refresh()
  server['user/rightInfo.json'] = { success: true, rights: { 5: { housekeeping: { manage: 1 } } } }
  await rights.refresh()
  // One request comes from opening the work and one from the changed rights.
  await vi.waitFor(() => expect(requestsTo(DETAILS)).toHaveLength(2))
  expect(data.value?.work.ID).toBe(1)
})
