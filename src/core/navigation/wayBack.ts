import { computed, shallowReactive } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import { appHistory } from './appHistory'
import { router } from './router'

/** The lists that a figure has opened, each with the screen on which that figure stands. */
const origins = shallowReactive(new Map<string, string>())

const pathOf = (address: string | null) => address?.replace(/\?.*/, '')

/** Opens a list from within a screen. Its header then leads back there, where it has the menu otherwise. */
export async function openFromHere(list: RouteLocationRaw): Promise<void> {
  origins.set(router.resolve(list).path, router.currentRoute.value.path)
  await router.push(list)
}

/** Reactive. */
export const hasWayBack = computed(() => {
  const [list, before] = [pathOf(appHistory.get(-1)), pathOf(appHistory.get(-2))]
  return list !== undefined && before !== undefined && origins.get(list) === before
})
