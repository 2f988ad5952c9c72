import { router } from '@/core/navigation/router'

const DETAIL_ITEM_OFFSET = 130
const TARGET_OFFSET = 60

/** The element in which screens scroll. */
export function screenScroller(): HTMLElement | null {
  return document.getElementById('view')
}

export function scrollToElement(target: Element, offset = TARGET_OFFSET): void {
  const scroller = target.closest('dialog') ? null : screenScroller()
  if (!scroller) {
    target.scrollIntoView({ block: 'center' })
    return
  }
  const distance = target.getBoundingClientRect().top - scroller.getBoundingClientRect().top
  scroller.scrollTo({ top: scroller.scrollTop + distance - offset, behavior: 'smooth' })
}

/** Brings the first match near the top of its screen or dialog. The selector may come from the server. */
export function scrollToSelector(selector: string, offset = TARGET_OFFSET): void {
  try {
    const target = document.querySelector(selector)
    if (target) scrollToElement(target, offset)
  } catch (error) {
    console.warn('Cannot scroll to', selector, error)
  }
}

/** Scrolls to the opened item of a list, unless the address asks for another place. */
export function scrollIntoView(): void {
  const { hash, query } = router.currentRoute.value
  if (hash || 'singleItem' in query) return
  setTimeout(() => scrollToSelector('.detailItem', DETAIL_ITEM_OFFSET), 20)
}
