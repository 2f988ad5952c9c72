import { expect, test } from 'vitest'
import { toItemsList } from './useMoveEntries'

test('an article and a category of the same ID are two entries of a selection', () => {
  expect(toItemsList(['7article', '7category'])).toEqual({
    '7article': 'article',
    '7category': 'category',
    length: 2,
  })
})
