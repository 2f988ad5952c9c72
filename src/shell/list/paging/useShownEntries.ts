import { computed, type Ref } from 'vue'
import { isSame } from '@/lib/collections/keepSame'
import type { WireNumber } from '@/lib/wire'
import { upToDate } from '@/shell/items/itemChanges'
import type { PagedSource } from './pageReader'
import type { Page, PageAnswer } from './pages'

interface ShownEntry<Item> {
  item: Item
  original: Item
  listPos: WireNumber | undefined
}

/** What a list shows of the pages that it has: each entry once, and as it is by now. */
export function useShownEntries<Item, Answer extends PageAnswer>(
  pages: Readonly<Ref<Page<Item, Answer>[]>>,
  { keyOf, itemOf }: PagedSource<Item, Answer>,
) {
  /** By key. What is unchanged stays the same object, and is not drawn anew. */
  const shown = computed((before?: Map<string, ShownEntry<Item>>) => {
    const entries = new Map<string, ShownEntry<Item>>()
    for (const { first: listPos, askedAt, entries: sent, leftOut } of pages.value) {
      for (const original of sent) {
        const key = keyOf(original)
        const item = itemOf ? upToDate(original, askedAt, itemOf(original)) : original
        if (!item || entries.has(key) || leftOut.has(original)) continue
        const known = before?.get(key)?.item
        entries.set(key, { item: known && isSame(known, item) ? known : item, original, listPos })
      }
    }
    return entries
  })

  return {
    items: computed(() => [...shown.value.values()].map(({ item }) => item)),
    /** The entry as it is by now, if it is shown. */
    shownOf: (entry: Item): Item | undefined => shown.value.get(keyOf(entry))?.item,
    /** The entry as the server's list had it. */
    originalOf: (entry: Item): Item => shown.value.get(keyOf(entry))?.original ?? entry,
    /** The start of the page that brought the entry; nothing for the first page. */
    listPosOf: (key: string) => shown.value.get(key)?.listPos,
    /** The entry's own key or, once it has gone, that of the one that now stands in its place, or before it. */
    nearest: (key: string): string => {
      const keys = pages.value.flatMap(({ entries }) => entries.map(keyOf))
      const index = keys.indexOf(key)
      const isShown = (other: string) => shown.value.has(other)
      return (
        (index >= 0 && (keys.slice(index).find(isShown) ?? keys.slice(0, index).findLast(isShown))) || key
      )
    },
  }
}
