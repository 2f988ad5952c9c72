/*
 * Offers recipients for the mention being typed at the caret and puts the chosen one into the
 * text. The caret's range yields the query, a change of query starts a search, and its results
 * fill the suggestions that the keys walk through. A search and a clearing share one counter, so
 * an answer that comes late is dropped.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { isGroupRecord, type Recipient } from '../../pickers/recipients/recipientRef'
import { getInfo } from '../../pickers/recipients/selectionFacts'
import type { EditorSettings } from '../editorsApi'
import { elementAt, type Caret } from '../useCaret'
import { findMention, mentionHtml, mentionLink } from './mention'

const MAX_SUGGESTIONS = 20

/** Follows the caret, not the keys: a phone's keyboard does not say which key was pressed. */
export function useMentions(options: () => EditorSettings, caret: Caret, placeHtml: (html: string) => void) {
  const suggestions = shallowRef<Recipient[]>([])
  const activeIndex = ref(0)
  const searchApi = computed(() => (options().hideAtUserAddressing ? undefined : options().searchApi))

  // Undefined for a selection, outside a text node or inside a link. The found start is an offset
  // into that same text node, which addTag relies on.
  const typed = computed(() => {
    const range = caret.range.value
    const node = range?.endContainer
    if (!range?.collapsed || !(node instanceof Text) || elementAt(node)?.closest('a')) return undefined
    return findMention(node.data.slice(0, range.endOffset))
  })

  let latestSearch = 0

  function clearSearch(): void {
    // Counting up here also discards a search that is still waiting.
    latestSearch++
    suggestions.value = []
  }

  async function search(query: string | undefined): Promise<void> {
    const api = searchApi.value
    if (!api || !query) {
      clearSearch()
      return
    }
    const thisSearch = ++latestSearch
    await api.onFocusInput()
    if (thisSearch !== latestSearch) return
    suggestions.value = api
      .search(query)
      .slice(0, MAX_SUGGESTIONS)
      .flatMap((result) => api.resultToModel(result) ?? [])
    activeIndex.value = 0
  }

  watch(() => typed.value?.query, search)

  function addTag(model: Recipient): void {
    // The range must be back before the typed text is read from it. Widened to the mention's
    // start, it makes placeHtml delete what was typed.
    caret.restore()
    const range = caret.range.value?.cloneRange()
    if (range && typed.value) {
      range.setStart(range.endContainer, typed.value.start)
      caret.moveTo(range)
    }
    placeHtml(mentionHtml(model))
    clearSearch()
    const text = isGroupRecord(model) ? '' : getInfo(model.ID)
    options().infos = text ? [{ text, link: mentionLink(model.ID) }] : []
  }

  function onKeydown(event: KeyboardEvent): void {
    // Both arrows wrap: of 3 suggestions, up from 0 gives (0 + 3 - 1) % 3 = 2, and down from 2
    // gives 0.
    const count = suggestions.value.length
    const active = suggestions.value[activeIndex.value]
    if (!active) return
    if (event.key === 'Escape') clearSearch()
    else if (event.key === 'Enter') addTag(active)
    else if (event.key === 'ArrowDown') activeIndex.value = (activeIndex.value + 1) % count
    else if (event.key === 'ArrowUp') activeIndex.value = (activeIndex.value + count - 1) % count
    else return
    event.preventDefault()
    event.stopPropagation()
  }

  const isOffered = computed(() => Boolean(searchApi.value))
  return { isOffered, suggestions, activeIndex, addTag, clearSearch, onKeydown }
}
