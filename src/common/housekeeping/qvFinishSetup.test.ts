/*
 * Drives the set-up store against a fake server that holds back its answers until a test releases
 * them by the index of their request. So a test can choose the order, the delay and the failure of
 * each answer. The credits wording serves as a marker: it shows which answer the state was filled
 * from. What localStorage holds outlasts a call of `setUp`, so tests that need an empty store
 * clear it first.
 */
import { flushPromises } from '@vue/test-utils'
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import type { SeenRequest } from '@/core/http/fakeServer'
import { freshApp } from '@/core/session/testing/freshApp'
import { isRecord } from '@/lib/wire'
import type { SetupOwner } from './qvFinishSetup'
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
  // One entry per request, in the order of arrival. Calling an entry without a value sends the
  // default answer.
  const waiting: ((answer?: unknown) => void)[] = []
  const { requestsTo } = await freshApp({
    [ENDPOINT]: ({ body }: SeenRequest) =>
      new Promise((resolve) => {
        // For zub 5 this gives "5,housekeeping", which comes back as the credits wording.
        const asked = isRecord(body) ? [body.zubID, body.type].join() : ''
        waiting.push((answer = answerOf(asked)) => resolve(answer))
      }),
  })
  const { qvFinishSetup } = await import('./qvFinishSetup')
  const { dialogs } = await import('@/ui/dialogs/dialogs')

  async function answer(index: number, body?: unknown) {
    // The request may not have gone out yet when the test wants to answer it.
    await vi.waitFor(() => expect(waiting[index]).toBeDefined())
    waiting[index]?.(body)
  }
  // Looking is not passive: `stateOf` starts the first read of an owner.
  const shown = (owner: SetupOwner = FIVE) => qvFinishSetup.stateOf(owner)?.settings.creditsWording
  return { qvFinishSetup, dialogs, answer, shown, requests: () => requestsTo(ENDPOINT) }
}

const FIVE: SetupOwner = { zubID: 5 }

describe('the set-up state', () => {
  it('is read once per day, without the steps of routines that are off', async () => {
    const { qvFinishSetup, answer, requests } = await setUp()
    const day = new Date(2024, 2, 5).getTime() / 1000
    // The second call names no day and so takes that of the first, whose promise it shares.
    const reads = [qvFinishSetup.read(FIVE, day), qvFinishSetup.read(FIVE)]
    await answer(0)
    await Promise.all(reads)
    const state = await qvFinishSetup.read(FIVE, day)

    expect(requests().map(({ body }) => body)).toEqual([
      { day: '05.03.2024', zubID: 5, type: 'housekeeping' },
    ])
    // Step 2 comes first in the answer, but its routine is off, so step 1 remains and gives
    // `firstRoutineID`.
    expect(state.dailySetupSteps).toMatchObject([{ steps: [{ routineID: 1 }], firstRoutineID: 1 }])
  })

  it('is that of each zub and variant, in whatever order the answers come, and is read by being looked at', async () => {
    const { answer, shown } = await setUp()
    const owners: SetupOwner[] = [FIVE, { zubID: 6 }, { zubID: 5, basicSettingsType: 'ppm' }]
    // These looks send requests 0, 1 and 2 in the order of the owners.
    expect(owners.map(shown)).toEqual([undefined, undefined, undefined])
    for (const index of [2, 1, 0]) await answer(index)
    await vi.waitFor(() => expect(owners.map(shown)).toEqual(['5,housekeeping', '6,housekeeping', '5,ppm']))
  })

  it('is read anew for a label that it lacks, and once only if the server lacks it, too', async () => {
    localStorage.clear()
    const { qvFinishSetup, answer, shown, requests } = await setUp()
    const nameOf = (ID: number) => qvFinishSetup.labelOf(FIVE, ID)?.name
    // Without a state nothing counts as missed yet; this look only starts request 0.
    expect(nameOf(3)).toBeUndefined()
    await answer(0)
    await vi.waitFor(() => expect(shown()).toBeDefined())

    // Label 3 starts request 1. Label 4 is not marked as missed, since the answer on its way may
    // have it.
    expect([nameOf(3), nameOf(4)]).toEqual([undefined, undefined])
    await answer(1, { ...answerOf('later'), labels: [{ ID: '3', name: 'Rose petals' }] })
    await vi.waitFor(() => expect(nameOf(3)).toBe('Rose petals'))
    // Request 1 came without label 4, so now it is marked and request 2 goes out.
    expect(nameOf(4)).toBeUndefined()
    await answer(2, answerOf('latest'))
    await vi.waitFor(() => expect(shown()).toBe('latest'))
    // Already marked, so there is no fourth request.
    nameOf(4)
    expect(requests()).toHaveLength(3)
  })

  it('drops the late answer for a day that has been left', async () => {
    localStorage.clear()
    const { qvFinishSetup, answer, shown } = await setUp()
    const [first, second] = [1, 2].map((day) =>
      qvFinishSetup.read(FIVE, new Date(2024, 2, day).getTime() / 1000),
    )
    await answer(1, answerOf('second'))
    await second
    // Request 0 is no longer the latest, so its answer settles its own promise but leaves the
    // state alone.
    await answer(0, answerOf('first'))
    await first

    expect(shown()).toBe('second')
  })

  it('is asked for the same day again after a failure', async () => {
    const { qvFinishSetup, answer, requests } = await setUp()
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    const read = qvFinishSetup.read(FIVE, new Date(2024, 2, 5).getTime() / 1000)
    await answer(0, new Response('', { status: 500 }))
    await expect(read).rejects.toThrow()
    // The retry names no day. It takes the one that the failed read left in `latest`, not today's.
    await vi.advanceTimersByTimeAsync(20_000)
    expect(requests().map(({ body }) => isRecord(body) && body.day)).toEqual(['05.03.2024', '05.03.2024'])
  })

  it('stands in from the store only until the server has answered, however often that takes', async () => {
    localStorage.clear()
    const before = await setUp()
    await Promise.all([before.qvFinishSetup.read(FIVE), before.answer(0)])
    await vi.waitFor(() => expect(Object.keys(localStorage).join()).toContain(ENDPOINT))

    const { qvFinishSetup, dialogs, answer, shown } = await setUp()
    // Resolves before the server has answered, with what the first app stored.
    await qvFinishSetup.read(FIVE)
    expect(shown()).toBe('5,housekeeping')
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    for (const index of [0, 1]) {
      await answer(index, new Response('', { status: 500 }))
      // Lets the failure arrive and set its timer before the time is moved on.
      await flushPromises()
      await vi.advanceTimersByTimeAsync(20_000)
    }
    await answer(2, answerOf('changed'))
    await vi.waitFor(() => expect(shown()).toBe('changed'))
    expect(dialogs.top).toBeUndefined()
  })
})
