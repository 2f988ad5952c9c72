import { inject, onScopeDispose, provide, watch, type InjectionKey, type Ref } from 'vue'
import { dialogs } from '../dialogs/dialogs'
import { secondTap } from './secondTap'

const steadyKey: InjectionKey<boolean> = Symbol('steady')

/** What the bar offers; nothing while it is hidden. */
const offerOf = (bar: HTMLElement): string =>
  bar.offsetHeight
    ? [...bar.querySelectorAll('a, button')].map((button) => button.textContent).join('\n')
    : ''

/**
 * For a bar of buttons. When it comes, changes what it offers or is uncovered just where the member has tapped, its
 * buttons ignore the second half of a double tap.
 */
export function useSteadyBar(bar: Readonly<Ref<HTMLElement | null>>): void {
  provide(steadyKey, true)
  let offer = ''

  function look({ isUncovered = false } = {}): void {
    const before = offer
    offer = bar.value ? offerOf(bar.value) : ''
    if (!bar.value || !offer || (offer === before && !isUncovered)) return
    if (secondTap.wasAt(bar.value)) void secondTap.keepOut()
  }

  const observer = new MutationObserver(() => look())
  watch(
    bar,
    (element) => {
      observer.disconnect()
      if (!element) return
      observer.observe(element, {
        subtree: true,
        childList: true,
        characterData: true,
        attributeFilter: ['style'],
      })
      look()
    },
    { flush: 'post', immediate: true },
  )
  onScopeDispose(() => observer.disconnect())

  watch(
    () => dialogs.stack.length,
    (count, before) => look({ isUncovered: count < before }),
    { flush: 'post' },
  )
}

/**
 * For a place other than a bar in which one tap changes something. When it comes or is uncovered just where the member
 * has tapped, `secondTap.isSecond` tells the second half of a double tap.
 */
export function useSteadyPlace(place: Readonly<Ref<HTMLElement | null>>): void {
  function look(): void {
    if (place.value && secondTap.wasAt(place.value)) void secondTap.keepOut()
  }
  watch(place, look, { flush: 'post', immediate: true })
  watch(
    () => dialogs.stack.length,
    (count, before) => count < before && look(),
    { flush: 'post' },
  )
}

/** Whether the calling component stands in such a bar. */
export const isInSteadyBar = (): boolean => inject(steadyKey, false)
