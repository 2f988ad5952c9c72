const SHORTEST_SWIPE = 100
const EDGE_WIDTH = 40

export interface Swipe {
  startX: number
  deltaX: number
  deltaY: number
}

const isLevel = ({ deltaX, deltaY }: Swipe) =>
  Math.abs(deltaX) >= SHORTEST_SWIPE && Math.abs(deltaX) > 3 * Math.abs(deltaY)

/** Only from the left edge, so that carousels and sliders keep their own swipes. */
export function opensMenu(swipe: Swipe): boolean {
  return swipe.deltaX > 0 && swipe.startX <= EDGE_WIDTH && isLevel(swipe)
}

export function closesMenu(swipe: Swipe): boolean {
  return swipe.deltaX < 0 && isLevel(swipe)
}
