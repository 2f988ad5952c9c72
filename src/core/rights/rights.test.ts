/*
 * Checks what the rights answer after a load, cache hints, a refusal and a lost network. Each test
 * imports `./rights` only after `freshApp`, since the module keeps its table and running request
 * in module state. Changing an entry of `server` decides what the next request meets.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it } from 'vitest'
import { computed } from 'vue'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'

beforeEach(() => localStorage.clear())

const granting = (value: unknown) => ({ rights: { 5: { tasks: { createSelf: value } } } })

it('follows the hints of the server, one request at a time, and keeps its table on a refusal', async () => {
  // The string '0' is truthy in JavaScript, so the "no" below depends on `toFlag`.
  const server: Record<string, unknown> = { 'user/rightInfo.json': granting('0') }
  const { rootBus, requestsTo } = await freshApp(server)
  const { rights } = await import('./rights')
  const mayCreate = computed(() => rights.hasSomeAccess('tasks', 'createSelf'))
  await rights.promise
  expect(mayCreate.value).toBe(false)

  server['user/rightInfo.json'] = granting(1)
  rootBus.emit('cacheUpdated', ['rights'])
  // This hint finds the refresh of the first one still running and shares it: one load and one
  // refresh make two requests.
  rootBus.emit('cacheUpdated', ['meta', 'rights'])
  await flushPromises()
  expect([mayCreate.value, rights.hasAccess(2, 'tasks', 'createSelf')]).toEqual([true, false])
  expect(requestsTo('user/rightInfo.json')).toHaveLength(2)

  server['user/rightInfo.json'] = { success: false }
  await rights.refresh()
  expect(mayCreate.value).toBe(true)
})

it('lets screens go on without rights when the first reads fail, and catches up with the network', async () => {
  const server: Record<string, unknown> = { 'user/rightInfo.json': noNetwork }
  const { requestsTo } = await freshApp(server)
  const { rights } = await import('./rights')
  // The promise settles with an empty table so that nobody waits for ever, while `table` itself
  // stays undefined.
  expect(await rights.promise).toEqual({})
  expect(rights.isResolved).toBe(false)
  const comeBackOnline = async () => {
    window.dispatchEvent(new Event('online'))
    await flushPromises()
  }

  // Right after the network is back, a request often still fails.
  await comeBackOnline()
  expect(requestsTo('user/rightInfo.json')).toHaveLength(2)
  server['user/rightInfo.json'] = granting(true)
  await comeBackOnline()
  expect(rights.hasAccess(5, 'tasks', 'createSelf')).toBe(true)
})
