import type { MenuAction } from '@/ui/dialogs/menuAction'

/** Something that changes how an item stands. */
export interface DetailStep extends MenuAction {
  /** Takes the item towards being done. */
  isNext?: boolean
  busy?: boolean
}

const BAR_PLACES = 2

/**
 * Puts the first steps into the bar and the others into the header's menu. One that destroys something is always there:
 * the bar comes to lie where the thumb has just sent a form.
 */
export function placeSteps<Step extends DetailStep>(
  steps: readonly Step[],
): { inBar: Step[]; inMenu: Step[] } {
  const inBar = steps.filter(({ danger }) => !danger).slice(0, BAR_PLACES)
  return { inBar, inMenu: steps.filter((step) => !inBar.includes(step)) }
}
