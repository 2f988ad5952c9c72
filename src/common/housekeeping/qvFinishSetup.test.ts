import { flushPromises } from '@vue/test-utils'
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import type { SeenRequest } from '@/core/http/fakeServer'
import { freshApp } from '@/core/session/testing/freshApp'
import { isRecord } from '@/lib/wire'
import './qvFinishSetup'

const ENDPOINT = 'housekeeping/getSetupState.json'

const answerOf = (creditsWording: string) => ({
  success: true,
  oneTimeSetupSteps: [],
  dailySetupSteps: [
    { group: 'rooms', steps: ['2', '1'].map((routineID) => ({ name: 'workAllocation', routineID })) },
  ],
  // One entry that cannot be read costs neither the others nor the state.
  routines: [
    null,
    { ID: '1', type: 'housekeeping', enabled: '1' },
    { ID: '2', type: 'inspection', enabled: '0' },
  ],
  defaultColors: {},
  settings: { creditsWording },
})

/** The server answers when the test says so, and names in each answer what it was asked for. */
async function setUp() {
  const waiting: ((answer?: unknown) => void)[] = []
  const { requestsTo } = await freshApp({
    [ENDPOINT]: ({ body }: SeenRequest) =>
      new Promise((resolve) => {
        const asked = isRecord(body) ? [body.zubID, body.type].join() : ''
        waiting.push((answer = answerOf(asked)) => resolve(answer))
      }),
  })
  const { qvFinishSetup } = await import('./qvFinishSetup')
  const { dialogs } = await import('@/ui/dialogs/dialogs')
  qvFinishSetup.setBasicSettingsType('housekeeping')

  async function answer(index: number, body?: unknown) {
    await vi.waitFor(() => expect(waiting[index]).toBeDefined())
    waiting[index]?.(body)
  }
  const shown = () => qvFinishSetup.settings?.creditsWording
  return { qvFinishSetup, dialogs, answer, shown, requests: () => requestsTo(ENDPOINT) }
}

describe('the set-up state', () => {
  it('is read once per selection, without the steps of routines that are off', async () => {
    const { qvFinishSetup, answer, requests } = await setUp()
    const noon = new Date(2024, 2, 5, 12).getTime() / 1000
    const loads = [qvFinishSetup.select({ day: noon, zubID: 5 }), qvFinishSetup.initSelf()]
    await answer(0)
    await Promise.all(loads)
    const state = await qvFinishSetup.setZub(5)

    expect(requests().map(({ body }) => body)).toEqual([
      { day: '05.03.2024', zubID: 5, type: 'housekeeping' },
    ])
    expect(state.dailySetupSteps).toMatchObject([{ steps: [{ routineID: 1 }], firstRoutineID: 1 }])
    expect(qvFinishSetup.isInspectionEnabled).toBe(false)
  })

  it('drops the late answer for a zub that has been left', async () => {
    const { qvFinishSetup, answer, shown } = await setUp()
    const [first, second] = [qvFinishSetup.setZub(5), qvFinishSetup.setZub(6)]
    await answer(1)
    await second
    await answer(0)
    await first

    expect(shown()).toBe('6,housekeeping')
  })

  it('follows a switch back to the loaded variant while the other one loads', async () => {
    const { qvFinishSetup, answer, shown } = await setUp()
    await Promise.all([qvFinishSetup.setZub(5), answer(0)])
    qvFinishSetup.setBasicSettingsType('ppm')
    const other = qvFinishSetup.initSelf()
    expect(qvFinishSetup.responseCache).toBeUndefined()
    qvFinishSetup.setBasicSettingsType('housekeeping')
    await Promise.all([other, answer(1)])

    expect(shown()).toBe('5,housekeeping')
  })

  async function keepOnPhone() {
    localStorage.clear()
    const { qvFinishSetup, answer } = await setUp()
    await Promise.all([qvFinishSetup.setZub(5), answer(0)])
    await vi.waitFor(() => expect(Object.keys(localStorage).join()).toContain(ENDPOINT))
  }

  it('takes the answer that comes after a look at the other variant', async () => {
    await keepOnPhone()
    const { qvFinishSetup, answer, shown } = await setUp()
    await qvFinishSetup.setZub(5)
    for (const variant of ['ppm', 'housekeeping'] as const) {
      qvFinishSetup.setBasicSettingsType(variant)
      void qvFinishSetup.initSelf()
    }
    await answer(0, answerOf('changed'))
    await vi.waitFor(() => expect(shown()).toBe('changed'))
  })

  it('stands in from the store only until the server has answered, however often that takes', async () => {
    await keepOnPhone()
    const { qvFinishSetup, dialogs, answer, shown } = await setUp()
    await qvFinishSetup.setZub(5)
    expect(shown()).toBe('5,housekeeping')
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    for (const index of [0, 1]) {
      await answer(index, new Response('', { status: 500 }))
      await flushPromises()
      await vi.advanceTimersByTimeAsync(20_000)
    }
    await answer(2, answerOf('changed'))
    await vi.waitFor(() => expect(shown()).toBe('changed'))
    expect(dialogs.top).toBeUndefined()
  })
})
