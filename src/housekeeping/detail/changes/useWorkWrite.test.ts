import { expect, it, vi } from 'vitest'
import { errorHandler } from '@/core/errors/errorHandler'
import { RefusedError } from '@/core/http/answers'
import { useWorkWrite } from './useWorkWrite'

it.each([
  ['a fault of the app', new TypeError('Cannot read properties of undefined'), undefined],
  ['a refusal', new RefusedError({ success: false }), 'This action failed. Maybe someone already did it.'],
])('tells the member of %s behind their tap', async (_, failure, text) => {
  const tell = vi.spyOn(errorHandler, 'errorMessage').mockClear().mockReturnValue()
  await useWorkWrite(() => Promise.resolve()).write(() => Promise.reject(failure))
  expect(tell.mock.calls).toEqual([[failure, { text, rank: undefined }]])
})
