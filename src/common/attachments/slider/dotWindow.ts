/** So many dots show at a time. */
const WINDOW = 5

/** The first dot after the window, once the window has followed the active dot by at most one step. */
export function adjustWindow(activeIndex: number, count: number, previous?: number): number {
  let end = previous ?? Math.min(Math.max(activeIndex + 2, WINDOW), count)
  if (activeIndex + 1 >= end && end !== count) end++
  if (activeIndex === end - WINDOW && end !== WINDOW) end--
  if (activeIndex === 0) end = WINDOW
  return activeIndex === count - 1 ? count : end
}

/** Dots shrink at the window's ends, to hint at more slides beyond. */
export function dotLook(index: number, activeIndex: number, count: number, end: number) {
  const start = end - WINDOW
  const isAtEdge = (index <= start && index !== count - 4) || index >= end - 1
  return {
    active: index === activeIndex,
    small: isAtEdge && ![activeIndex, 0, count - 1].includes(index),
    hidden: (index < start && index !== count - WINDOW) || index >= end,
  }
}
