/** A controller that is aborted with that signal, too. */
export function abortedWith(signal?: AbortSignal): AbortController {
  const controller = new AbortController()
  if (signal?.aborted) controller.abort()
  signal?.addEventListener('abort', () => controller.abort())
  return controller
}
