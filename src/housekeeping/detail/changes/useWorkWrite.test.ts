import { expect, it, vi } from 'vitest'
import { errorHandler } from '@/core/errors/errorHandler'
import { RefusedError } from '@/core/http/answers'
import { toast } from '@/ui/toast/toast'
import { useWorkWrite } from './useWorkWrite'

it.each([
  ['a fault of the app', new TypeError('Cannot read properties of undefined'), [1, 0]],
  ['a refusal', new RefusedError({ success: false }), [0, 1]],
])('tells the member of %s behind their tap', async (_, failure, told) => {
  const tell = [
    vi.spyOn(errorHandler, 'errorMessage').mockClear().mockReturnValue(),
    vi.spyOn(toast, 'error').mockClear(),
  ]
  await useWorkWrite(() => Promise.resolve()).write(() => Promise.reject(failure))
  expect(tell.map(({ mock }) => mock.calls.length)).toEqual(told)
})
