import { userCore } from '@/core/session/userCore'

/**
 * Has the browser ask before the page goes away while that would lose something, until the returned function is called. A
 * logout passes.
 */
export function holdPage(wouldLose: () => boolean): () => void {
  function onBeforeUnload(event: BeforeUnloadEvent): void {
    if (!userCore.isCleared() && wouldLose()) event.preventDefault()
  }
  window.addEventListener('beforeunload', onBeforeUnload)
  return () => window.removeEventListener('beforeunload', onBeforeUnload)
}
