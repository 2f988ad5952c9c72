/*
 * Checks when two addresses share a view key and so keep the same screen.
 */
import { expect, it } from 'vitest'
import { router } from '@/core/navigation/router'
import { screen } from './screen'
import { viewKey } from './viewKey'

const empty = () => Promise.resolve({ default: () => null })
router.addRoute(screen('/user/detail/:id?', empty, { keepOnQuery: true }))
router.addRoute(screen('/search', empty))

// With `keepOnQuery` a new `tab` keeps the screen, but `reopened` does not. Without it a new `q`
// replaces the screen, while `listPos` and `lastEntry` make no difference.
it.each([
  ['/user/detail/1', '/user/detail/1?tab=2', true],
  ['/user/detail/1', '/user/detail/2', false],
  ['/user/detail/1', '/user/detail/1?reopened=k', false],
  ['/search?q=a', '/search?q=b', false],
  ['/search?q=a', '/search?q=a&listPos=20&lastEntry=7', true],
])('from %s to %s the screen is kept: %s', (from, to, isKept) => {
  expect(viewKey(router.resolve(from)) === viewKey(router.resolve(to))).toBe(isKept)
})
