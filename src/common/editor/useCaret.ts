import { onScopeDispose, shallowRef, type Ref } from 'vue'

function select(range: Range): void {
  const selection = getSelection()
  selection?.removeAllRanges()
  selection?.addRange(range)
}

export function elementAt(node: Node | undefined): Element | null | undefined {
  return node instanceof Element ? node : node?.parentElement
}

/** Remembers where the caret was in an editable element, so that an insertion finds the place after a tap elsewhere. */
export function useCaret(area: Readonly<Ref<HTMLElement | null>>) {
  const range = shallowRef<Range>()

  function save(): void {
    const selection = getSelection()
    if (document.activeElement !== area.value || !selection?.rangeCount) return
    const current = selection.getRangeAt(0)
    if (area.value?.contains(current.commonAncestorContainer)) range.value = current.cloneRange()
  }

  function endOf(element: HTMLElement): Range {
    const end = document.createRange()
    end.selectNodeContents(element.lastChild instanceof HTMLParagraphElement ? element.lastChild : element)
    end.collapse(!element.textContent && !element.querySelector('img'))
    return end
  }

  /** Focuses the element with the caret where it was, or else at the end. */
  function restore(): void {
    const element = area.value
    if (!element) return
    save()
    const saved = range.value
    element.focus()
    select(saved && element.contains(saved.commonAncestorContainer) ? saved : endOf(element))
    save()
  }

  function moveTo(place: Range): void {
    range.value = place
    if (document.activeElement === area.value) select(place.cloneRange())
  }

  function moveBehind(node: Node): void {
    const place = document.createRange()
    if (node instanceof Text) place.setStart(node, node.length)
    else place.setStartAfter(node)
    moveTo(place)
  }

  /** For when the whole content was replaced. */
  function reset(): void {
    range.value = undefined
    if (area.value && document.activeElement === area.value) moveTo(endOf(area.value))
  }

  document.addEventListener('selectionchange', save)
  onScopeDispose(() => document.removeEventListener('selectionchange', save))

  return { range, save, restore, moveTo, moveBehind, reset }
}

export type Caret = ReturnType<typeof useCaret>
