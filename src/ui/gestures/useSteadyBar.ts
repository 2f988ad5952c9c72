import { onBeforeUnmount, onScopeDispose, watch, type Ref } from 'vue'
import { dialogs } from '../dialogs/dialogs'
import { secondTap } from './secondTap'

/**
 * What the bar offers; nothing while `v-show` hides it. With another count, a button still means the same. It is not measured,
 * which would have a screen laid out that is half built.
 */
const offerOf = (bar: HTMLElement): string =>
  bar.style.display === 'none'
    ? ''
    : [...bar.querySelectorAll('a, button')]
        .map((button) => button.textContent.replace(/[^\p{L}]/gu, ''))
        .join('\n')

/**
 * For a bar of buttons. When it comes, changes what it offers or is uncovered just where the member has tapped, its
 * buttons ignore the second half of a double tap. So does what comes in its place when it goes.
 */
export function useSteadyBar(bar: Readonly<Ref<HTMLElement | null>>): void {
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
      element.addEventListener('click', secondTap.drop, { capture: true })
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
  onBeforeUnmount(() => {
    if (bar.value && offerOf(bar.value) && secondTap.wasAt(bar.value)) void secondTap.keepOut()
  })

  watch(
    () => dialogs.stack.length,
    (count, before) => look({ isUncovered: count < before }),
    { flush: 'post' },
  )
}
