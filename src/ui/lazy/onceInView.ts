/** How far outside the view an element already counts as in it. */
const AHEAD = '240px'

/** Calls back once, when the element is in view or soon will be. Gives the way to call that off. */
export function onceInView(element: Element, arrive: () => void): () => void {
  const observer = new IntersectionObserver(
    (entries) => {
      if (!entries.some(({ isIntersecting }) => isIntersecting)) return
      observer.disconnect()
      arrive()
    },
    { rootMargin: AHEAD, scrollMargin: AHEAD },
  )
  observer.observe(element)
  return () => observer.disconnect()
}
