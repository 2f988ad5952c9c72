/*
 * Checks that a kind without a create form yields false and exactly one error message.
 */
import { expect, it, vi } from 'vitest'
import { errorHandler } from '@/core/errors/errorHandler'
import { createPost } from './createPost'

it('tells the member when no form creates the kind', () => {
  const tell = vi.spyOn(errorHandler, 'errorMessage').mockReturnValue()
  expect(createPost({ type: 'news' }, {})).toBe(false)
  expect(tell).toHaveBeenCalledOnce()
})
