/*
 * Checks that a refused change is undone alone, and that a change whose answer was lost shows up
 * after a fresh read. Both tests queue two changes in a row, then compare the settings on show
 * with what was sent or with what a pretended server holds.
 */
import { shallowRef } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { RefusedError } from '@/core/http/answers'
import { rootBus } from '@/lib/rootBus'
import { dialogs } from '@/ui/dialogs/dialogs'
import { useInstantSave } from './useInstantSave'

it('takes back only the change that failed, and keeps it out of later requests', async () => {
  const { settings, change } = useInstantSave(shallowRef({ start: 6, end: 22 }))
  const sent: object[] = []

  void change(
    (draft) => (draft.start = 7),
    () => Promise.reject(new RefusedError({ success: false })),
  )
  const done = change(
    (draft) => (draft.end = 20),
    (next) => Promise.resolve(sent.push(next)),
  )
  // Nothing has been sent yet, as the queue starts in a later microtask. Both edits lie on top of
  // the saved values.
  expect(settings.value).toEqual({ start: 7, end: 20 })

  await done
  expect(settings.value).toEqual({ start: 6, end: 20 })
  // The second request was built on the saved 6, not on the refused 7.
  expect(sent).toEqual([{ start: 6, end: 20 }])
  await expect.poll(() => dialogs.stack.length).toBe(1)
})

it('shows what has arrived of a change whose answer was lost, also if the next one is on its way', async () => {
  const server = { sound: true, vibration: true }
  const saved = shallowRef({ ...server })
  let reading = Promise.resolve()
  let answer: () => void = () => undefined
  const slowLine = new Promise<void>((resolve) => (answer = resolve))
  // The copy is taken only after `answer` has been called, so the test decides when a read ends.
  const read = () => (reading = slowLine.then(() => void (saved.value = { ...server })))
  onTestFinished(rootBus.on('readAnew', () => void read()))
  const { settings, change } = useInstantSave(saved)

  void change(
    (draft) => (draft.sound = false),
    () => {
      // The server has taken the change, although the sender sees a failure.
      server.sound = false
      return Promise.reject(new LostAnswer('cut off'))
    },
  )
  await change(
    (draft) => (draft.vibration = false),
    async () => {
      // A read begun right after the first failure would end here. Finishing this change would
      // then replace its result with a copy made earlier, in which `sound` is still true.
      answer()
      await reading
      server.vibration = false
    },
  )
  await reading
  expect(settings.value).toEqual({ sound: false, vibration: false })
})
