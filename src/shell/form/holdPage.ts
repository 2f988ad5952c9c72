import { userCore } from '@/core/session/userCore'

const underWay = new Set<Promise<unknown>>()

function onBeforeUnload(event: BeforeUnloadEvent): void {
  if (!userCore.isCleared()) event.preventDefault()
}

/**
 * Has the browser ask before the page goes away while `work` is under way. For a write that goes on when its screen is
 * left, and so needs no leave guard.
 */
export function holdPage(work: Promise<unknown>): void {
  if (!underWay.size) window.addEventListener('beforeunload', onBeforeUnload)
  underWay.add(work)
  const release = () => {
    underWay.delete(work)
    if (!underWay.size) window.removeEventListener('beforeunload', onBeforeUnload)
  }
  work.then(release, release)
}
