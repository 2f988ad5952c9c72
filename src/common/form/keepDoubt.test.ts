/*
 * Plays a form that sends draft 50 against later ones that take up the same draft, and share
 * nothing with it but the mark in `sentDrafts`.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { userCore } from '@/core/session/userCore'
import { keepDoubt } from './keepDoubt'

test('a draft that is taken up again may have been sent if the app ended meanwhile, but not after a refusal', async () => {
  userCore.update({ ID: 7 })
  const isSending = ref(false)
  keepDoubt(ref(false), isSending, () => 50)
  const wasSent = async () => {
    const isInDoubt = ref(false)
    keepDoubt(isInDoubt, ref(false), () => 50)
    await flushPromises()
    return isInDoubt.value
  }
  isSending.value = true
  expect(await wasSent()).toBe(true)
  // The synchronous watcher unmarks 50 and, with both refs false, does not mark it again.
  isSending.value = false
  expect(await wasSent()).toBe(false)
})
