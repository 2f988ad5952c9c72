import { watch, type Ref } from 'vue'
import { onBeforeRouteLeave } from 'vue-router'
import { screenScroller } from '@/shell/screen/scrolling'

type CardName = string | number | undefined

/** The card at the top of the view, and where it began. */
let left: { name: CardName; top: number } | undefined

const topOf = (element: Element): number =>
  element.getBoundingClientRect().top - (screenScroller()?.getBoundingClientRect().top ?? 0)

/**
 * Whoever comes back from the entries behind a figure finds the cards where they were, although those above have still to be filled.
 * `nameOf` gives the name by which the card with that index is known again.
 */
export function useCardPlace(
  list: Readonly<Ref<HTMLElement | null>>,
  nameOf: (index: number) => CardName,
): void {
  const cards = () => [...(list.value?.children ?? [])]

  onBeforeRouteLeave(() => {
    const index = screenScroller()?.scrollTop
      ? cards().findIndex((card) => card.getBoundingClientRect().height + topOf(card) > 0)
      : -1
    const card = cards()[index]
    left = card && { name: nameOf(index), top: topOf(card) }
  })

  watch(list, () => {
    const card = left && cards().find((_card, index) => nameOf(index) === left?.name)
    if (card && left) screenScroller()?.scrollBy({ top: topOf(card) - left.top, behavior: 'instant' })
    left = undefined
  })
}
