import { hasInjectionContext, inject, onScopeDispose, provide, type InjectionKey } from 'vue'

const IS_GONE: InjectionKey<() => boolean> = Symbol('the item is gone')

/** For what takes an item off the screen once it has gone. */
export const provideIsGone = (isGone: () => boolean): void => provide(IS_GONE, isGone)

/**
 * Calls back when the caller leaves the screen because its item has gone: a colleague has deleted it or given it to somebody
 * else. What the member has entered there must not go with it.
 */
export function whenItemGoes(rescue: () => void): void {
  const isGone = hasInjectionContext() && inject(IS_GONE, undefined)
  if (isGone) onScopeDispose(() => isGone() && rescue())
}
