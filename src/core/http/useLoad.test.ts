import { flushPromises } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { effectScope, ref } from 'vue'
import { DeferredWithUpdate } from '@/lib/DeferredWithUpdate'
import { useLoad } from './useLoad'

test("a change of subject never shows the old subject's data, however late it arrives", async () => {
  const reads = { today: new DeferredWithUpdate<string>(), tomorrow: new DeferredWithUpdate<string>() }
  const day = ref<keyof typeof reads>('today')
  const load = effectScope().run(() => useLoad(() => reads[day.value].promise, day))
  reads.today.resolve('stored today')
  await flushPromises()
  expect(load?.data.value).toBe('stored today')

  day.value = 'tomorrow'
  await flushPromises()
  reads.today.resolve('fresh today')
  await flushPromises()
  expect([load?.data.value, load?.isLoading.value]).toEqual([undefined, true])

  reads.tomorrow.resolve('stored tomorrow')
  reads.tomorrow.reject('offline')
  await flushPromises()
  expect([load?.data.value, load?.failure.value]).toEqual(['stored tomorrow', 'offline'])
})
