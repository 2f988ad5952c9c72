import { getCurrentScope, onScopeDispose } from 'vue'

export interface Debounced {
  (): void
  cancel(): void
}

/** Runs `action` once the calls have paused for `wait` ms. A pending run ends with the scope that made it. */
export function debounce(action: () => void, wait = 500): Debounced {
  let timer: ReturnType<typeof setTimeout> | undefined
  const cancel = () => clearTimeout(timer)
  if (getCurrentScope()) onScopeDispose(cancel)

  const schedule = () => {
    cancel()
    timer = setTimeout(action, wait)
  }
  return Object.assign(schedule, { cancel })
}
