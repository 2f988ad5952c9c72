/**
 * While an input method composes a word, Enter picks the word. No field may take it for "done", so the key does
 * not reach them.
 */
export function startCompositionGuard(): void {
  const keep = (event: KeyboardEvent) => {
    if (event.isComposing && event.key === 'Enter') event.stopPropagation()
  }
  document.addEventListener('keydown', keep, { capture: true })
}
