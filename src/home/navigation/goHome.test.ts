/*
 * Visits addresses through the real router and checks where goHome ends: on the page before chat
 * and moments, or on /home where there was none.
 */
import { beforeEach, expect, it } from 'vitest'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { goHome } from './goHome'

router.addRoute({ path: '/:any(.*)', component: {} })
appHistory.start((area) => `/${area}`)

// The history outlives a case, so it is emptied first.
beforeEach(() => {
  while (appHistory.get(-1)) appHistory.forgetCurrentPage()
})

it.each([
  [['/news/detail/4', '/chat', '/chat/5', '/chat/5/settings'], '/news/detail/4'],
  [['/home', '/moments', '/chat'], '/home'],
  [['/chat/5'], '/home'],
])('from %s leads to %s', async (visited, target) => {
  for (const address of visited) await router.push(address)
  await goHome()
  expect(router.currentRoute.value.path).toBe(target)
})
