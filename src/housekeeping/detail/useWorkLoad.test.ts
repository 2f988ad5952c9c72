/*
 * Runs useWorkLoad inside a fresh, logged-in app whose server is a plain table from path to
 * answer. The helper open waits for the first read and hands back that table, so a test can swap
 * an answer and then call reload to see what the next read makes of it. The number of requests to
 * a path is the evidence for how reads are merged or left out.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope } from 'vue'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'
import { wireWork } from './testing'
import './useWorkLoad'

const DETAILS = 'housekeeping/work/details'
const SETUP = 'housekeeping/getSetupState.json'
const found = (fields = {}) => ({ success: true, work: wireWork(fields) })

/**
 * Gives the answer for the work's details; rights and set-up get empty but successful ones. The
 * server table is returned as it is, not copied, because the tests change it after opening.
 */
async function open(answer: unknown) {
  localStorage.clear()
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
  const { useWorkLoad } = await import('./useWorkLoad')
  const { DETAIL_VARIANTS } = await import('./variants')
  // The composable registers a watcher and a dispose hook, which need a scope. Stopping it after
  // the test keeps a late read from going on in the next one.
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const load = scope.run(() => useWorkLoad(1, DETAIL_VARIANTS.housekeeping))
  if (!load) throw new Error('The scope has ended')
  // useWorkLoad sets isLoading before its first await, so waiting for false means waiting for the
  // first read to end, not passing before it began.
  await vi.waitUntil(() => !load.isLoading.value)
  return { ...app, ...load, server, scope }
}

it('reads once more for all changes that were made during a read', async () => {
  const { server, reload, details, requestsTo } = await open(found())
  let answer: (body: unknown) => void = () => undefined
  // Holds the second read open. The resolver is only known once the request has been made, hence
  // the wait for two requests before it is used.
  server[DETAILS] = () => new Promise((resolve) => (answer = resolve))
  void reload()
  await vi.waitFor(() => expect(requestsTo(DETAILS)).toHaveLength(2))

  // Both reloads find a read running, so they set the same flag and share its promise. The held
  // read then ends with the old status, the loop runs once more and gets "done": one request from
  // opening, one held, one for both changes.
  server[DETAILS] = found({ workStatus: 'done' })
  const afterChanges = Promise.all([reload(), reload()])
  answer(found())
  await afterChanges

  expect(details.value?.work.workStatus).toBe('done')
  expect(requestsTo(DETAILS)).toHaveLength(3)
})

it('keeps the work without a network, drops it on a refusal, and logs nothing of the session', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const { server, reload, details, problem } = await open(found())

  server[DETAILS] = noNetwork
  await reload()
  expect([details.value?.work.ID, problem.value]).toEqual([1, 'failed'])

  // A 404 counts as not found and clears the details, whereas the missing network above only set
  // the problem to "failed" and left work 1 on show.
  server[DETAILS] = () => Response.json({ error: 'gone' }, { status: 404 })
  await reload()
  expect([details.value, problem.value]).toEqual([undefined, 'notFound'])
  expect(log).toHaveBeenLastCalledWith('Work not found! ____ {"status":404,"data":{"error":"gone"}}')
})

it("shows the work once its own zub's set-up is there", async () => {
  const { requestsTo } = await open(found({ zubID: 2 }))
  // The first request is for the member's default zub and goes out before the work is known. The
  // list must have exactly these two entries, so prepare's read and ready for zub 2 have to share
  // one request.
  expect(requestsTo(SETUP).map(({ body }) => body)).toMatchObject([{ zubID: 5 }, { zubID: 2 }])
  const { qvFinishSetup } = await import('@/common/housekeeping/qvFinishSetup')
  expect(qvFinishSetup.stateOf({ zubID: 2 })).toBeDefined()
})

it('reads anew when the rights have changed, but not when they come again', async () => {
  const { server, details, requestsTo } = await open(found())
  const { rights } = await import('@/core/rights/rights')
  // Brings the same empty rights as the login did. The second refresh grants something in zub 5
  // and accounts for the second request for the details; the first request came from opening.
  await rights.refresh()
  server['user/rightInfo.json'] = { success: true, rights: { 5: { housekeeping: { manage: 1 } } } }
  await rights.refresh()
  await vi.waitFor(() => expect(requestsTo(DETAILS)).toHaveLength(2))
  expect(details.value?.work.ID).toBe(1)
})
