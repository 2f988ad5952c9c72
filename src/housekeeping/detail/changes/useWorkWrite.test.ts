/*
 * Checks that a request failing behind a tap is told through `errorHandler`, with a text of its
 * own only if the server refused it. `toEqual` compares the full list of calls, so a failure told
 * twice would fail here too.
 */
import { computed } from 'vue'
import { expect, it, vi } from 'vitest'
import { errorHandler } from '@/core/errors/errorHandler'
import { RefusedError } from '@/core/http/answers'
import { toWorkGroup } from '../../works/workWire'
import { wireWork } from '../testing'
import { useWorkWrite } from './useWorkWrite'

const work = computed(() =>
  toWorkGroup(wireWork({ workUnit: { ID: '30', type: 'location', objID: '204', name: 'Room 204' } })),
)

it.each([
  ['a fault of the app', new TypeError('Cannot read properties of undefined'), undefined],
  ['a refusal', new RefusedError({ success: false }), 'This action failed. Maybe someone already did it.'],
])('tells the member of %s behind their tap, and in which room', async (_, failure, text) => {
  // `mockReturnValue` keeps the real message from running, and `mockClear` drops the calls counted
  // in the previous case.
  const tell = vi.spyOn(errorHandler, 'errorMessage').mockClear().mockReturnValue()
  const name = vi.spyOn(errorHandler, 'noteItem').mockClear()
  await useWorkWrite({ work, reload: () => Promise.resolve() }).write(() => Promise.reject(failure))
  expect(tell.mock.calls).toEqual([[failure, { text, rank: undefined }]])
  expect(name).toHaveBeenCalledWith(failure, 'Room 204')
})
