/*
 * Drives a picker sheet: turns the typed text into the entries on show, and taps and keys into
 * changes of the draft. Without text the whole list is shown, otherwise what the picker finds, and
 * the highlight moves within that. The picker itself is not changed here. `done` is called once a
 * single choice is made, or when Enter confirms free text that matches nothing.
 */
import { computed } from 'vue'
import { flattenTree } from '@/core/reference/tree'
import { hasRef, refsOf, withoutRef, type ResultFilter, type SearchResult } from '../frame/picker'
import type { Draft } from './draft'
import { useHighlight } from './useHighlight'

const SEPARATORS = [',', ';']

export function usePickerSheet(draft: Draft, narrow: ResultFilter, done: () => void) {
  const { picker, config } = draft
  const typed = computed(() => draft.text.trim())

  const roots = computed(() =>
    picker.roots?.filter(({ zubID }) => !config.zubs?.length || config.zubs.some(({ ID }) => ID === zubID)),
  )
  const all = computed(() =>
    roots.value
      ? flattenTree(roots.value.flatMap((root) => root.children)).map(({ ID }) => ({ ref: String(ID) }))
      : narrow(picker.getAll(config.applyCustomFilter)),
  )

  const freeTag = computed(() => draft.freeTagOf(typed.value))

  const shown = computed(() => {
    if (!typed.value) return all.value
    const found = narrow(picker.query(typed.value, config.applyCustomFilter ?? true))
    const tag = freeTag.value
    // With `freetext` the typed entry leads, so Enter takes it rather than a similar one.
    // Otherwise it comes last, behind what was found.
    if (tag) return config.freetext ? [tag, ...withoutRef(found, tag)] : [...found, tag]
    // Equal lengths mean that `config.zubs` left out no tree, or that there are none, so the
    // results need no narrowing.
    if (roots.value?.length === picker.roots?.length) return found
    const offered = refsOf(all.value)
    return found.filter(({ ref }) => offered.has(ref))
  })

  const highlight = useHighlight(() => shown.value)

  /** A single choice is made with one tap. */
  async function pick(result: SearchResult): Promise<void> {
    // With a single choice, tapping the ticked entry does not untick it: `add` answers true, and
    // the sheet ends with it.
    const isTicked = !draft.isSingle && hasRef(draft.list, result)
    if (isTicked) draft.remove(result)
    else if (!(await draft.add(result))) return
    // The word was a search, and must not become an entry too.
    if (freeTag.value ?? config.freetext) draft.text = ''
    if (draft.isSingle) done()
  }

  async function pickHighlighted(): Promise<void> {
    const result = highlight.active.value
    // Without text, Enter must not take the first entry of the full list.
    if (!typed.value) return
    if (!result) {
      if (config.freetext) done()
    } else if (await draft.add(result)) {
      draft.text = ''
      if (draft.isSingle) done()
    }
  }

  /** An entry that was typed comes back for correction. Another that is the only one is not on show here, and stays. */
  function removeLast(last: SearchResult): void {
    const { name } = picker.lookOf(last)
    const isTyped = draft.freeTagOf(name)?.ref === last.ref
    // Only an entry whose name makes the same ref again counts as typed.
    if (draft.isSingle && !isTyped) return
    draft.remove(last)
    if (isTyped) draft.text = name
  }

  function onKeydown(event: KeyboardEvent): void {
    const { key } = event
    const last = draft.list.at(-1)
    // While an input method is composing, Enter and the arrows belong to it.
    if (event.isComposing) return
    // A held Backspace stops once the text is gone, as a repeated key removes no entry. Escape
    // clears the text first, and without text passes on to whatever else listens.
    if (key === 'ArrowDown' || key === 'ArrowUp') highlight.move(key === 'ArrowDown' ? 1 : -1)
    else if (key === 'Enter' || (SEPARATORS.includes(key) && !config.keepsCommas)) void pickHighlighted()
    else if (key === 'Escape' && draft.text) draft.text = ''
    else if (key === 'Backspace' && !draft.text && !event.repeat && last) removeLast(last)
    else return
    // Reached only for keys handled above, so ordinary letters still arrive in the field.
    event.preventDefault()
    event.stopPropagation()
  }

  return { typed, roots, shown, active: highlight.active, pick, onKeydown }
}
