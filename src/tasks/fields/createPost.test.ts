import { expect, it, vi } from 'vitest'
import { errorHandler } from '@/core/errors/errorHandler'
import { createPost, isWaitingForPost } from './createPost'

it('tells the member, and waits for nothing, when no form creates the kind', async () => {
  const tell = vi.spyOn(errorHandler, 'errorMessage')
  expect(await createPost({ type: 'news' })).toBeUndefined()
  expect(tell).toHaveBeenCalledOnce()
  expect(isWaitingForPost('/')).toBe(false)
})
