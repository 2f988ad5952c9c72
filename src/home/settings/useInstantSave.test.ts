import { shallowRef } from 'vue'
import { expect, it } from 'vitest'
import { dialogs } from '@/ui/dialogs/dialogs'
import { useInstantSave } from './useInstantSave'

it('takes back only the change that failed, and keeps it out of later requests', async () => {
  const { settings, change } = useInstantSave(shallowRef({ start: 6, end: 22 }))
  const sent: object[] = []

  void change(
    (draft) => (draft.start = 7),
    () => Promise.reject(new Error('offline')),
  )
  const done = change(
    (draft) => (draft.end = 20),
    (next) => Promise.resolve(sent.push(next)),
  )
  expect(settings.value).toEqual({ start: 7, end: 20 })

  await done
  expect(settings.value).toEqual({ start: 6, end: 20 })
  expect(sent).toEqual([{ start: 6, end: 20 }])
  await expect.poll(() => dialogs.stack.length).toBe(1)
})
