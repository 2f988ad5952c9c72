import { scrollParent } from './scrollParent'

/** Tells of those of the elements that are in sight or a screen's height away from it. Returns what ends that. */
export function whenNear<Row extends Element>(
  elements: readonly Row[],
  tell: (near: Row[]) => void,
): () => void {
  const [first] = elements
  const observer = new IntersectionObserver(
    (changes) => {
      const near = new Set(changes.filter((change) => change.isIntersecting).map(({ target }) => target))
      if (near.size) tell(elements.filter((element) => near.has(element)))
    },
    { root: first && scrollParent(first), rootMargin: '100% 0px' },
  )
  for (const element of elements) observer.observe(element)
  return () => observer.disconnect()
}
