import type { MenuAction } from '@/ui/dialogs/menuAction'

/** Something that changes how an item stands. */
export interface DetailStep extends MenuAction {
  /** Takes the item towards being done. */
  isNext?: boolean
  busy?: boolean
}

const BAR_PLACES = 2

/**
 * Puts the first steps into the bar and the others into the header's menu. One that destroys something stands in
 * the bar only when there is nothing else to do.
 */
export function placeSteps<Step extends DetailStep>(
  steps: readonly Step[],
): { inBar: Step[]; inMenu: Step[] } {
  const harmless = steps.filter(({ danger }) => !danger)
  const inBar = (harmless.length ? harmless : steps).slice(0, BAR_PLACES)
  return { inBar, inMenu: steps.filter((step) => !inBar.includes(step)) }
}
