import { watch, type Ref } from 'vue'
import { onBeforeRouteLeave } from 'vue-router'
import { screenScroller } from '@/shell/screen/scrolling'
import type { DashboardModuleRecord } from './boardRecords'

/** The module at the top of the view, and where it began. */
let left: { ID: number; top: number } | undefined

const topOf = (element: Element): number =>
  element.getBoundingClientRect().top - (screenScroller()?.getBoundingClientRect().top ?? 0)

/** Whoever comes back from the entries behind a figure finds the board where it was. */
export function useBoardPlace(
  list: Readonly<Ref<HTMLElement | null>>,
  modules: () => readonly DashboardModuleRecord[],
): void {
  onBeforeRouteLeave(() => {
    const cards = [...(list.value?.children ?? [])]
    const index = screenScroller()?.scrollTop
      ? cards.findIndex((card) => card.getBoundingClientRect().height + topOf(card) > 0)
      : -1
    const [card, module] = [cards[index], modules()[index]]
    left = card && module && { ID: module.ID, top: topOf(card) }
  })

  watch(list, (element) => {
    const card = left && element?.children[modules().findIndex(({ ID }) => ID === left?.ID)]
    if (card && left) screenScroller()?.scrollBy({ top: topOf(card) - left.top, behavior: 'instant' })
    left = undefined
  })
}
