import { onWatcherCleanup, watch, type Ref } from 'vue'

/** Lets the children of a list be dragged by their ".drag-handle". */
export function useDragSort(
  list: Readonly<Ref<HTMLElement | null>>,
  move: (from: number, to: number) => void,
): void {
  watch(list, (element) => {
    if (!element) return
    let placeBefore: Node | null = null
    const sorter = import('sortablejs').then(
      ({ default: Sortable }) =>
        new Sortable(element, {
          handle: '.drag-handle',
          animation: matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : 150,
          forceFallback: true,
          onChoose: ({ item }) => (placeBefore = item.nextSibling),
          onUpdate({ item, oldIndex = 0, newIndex = 0 }) {
            // The row goes back to where Vue left it, and moves with the data.
            element.insertBefore(item, placeBefore)
            move(oldIndex, newIndex)
          },
        }),
      // Each row's menu moves it too.
      () => undefined,
    )
    onWatcherCleanup(() => void sorter.then((started) => started?.destroy()))
  })
}
