import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { errorReporter } from './errorReporter'

/** Notices that the platform raises as errors although nothing is broken. */
const HARMLESS = /OpenUrlExt|ResizeObserver loop/

/** The member closed or cancelled something, and nobody was waiting to hear of it. */
function isDismissal(reason: unknown): boolean {
  if (Array.isArray(reason)) return reason.length === 0
  return (
    reason instanceof DialogDismissed || (typeof reason === 'string' && /^(close|escape|cancel)/.test(reason))
  )
}

/** For errors in views and for rejections that nobody handles. */
export function uncaughtErrorHandler(exception: unknown, cause: string): void {
  if (isDismissal(exception)) return
  console.error(`Uncaught (${cause})`, exception)
  errorReporter.report(exception, cause)
}

/** What lies behind the failure, unless somebody has foreseen that: then it has a name of its own. */
function faultIn(failure: unknown): Error | undefined {
  if (!(failure instanceof Error)) return undefined
  if (failure.cause instanceof Error) return faultIn(failure.cause)
  return failure.name in globalThis ? failure : undefined
}

/** Whoever hears of one first notes it. */
const knownFaults = new WeakSet<Error>()

/** Logs and reports what can only be a fault of the app itself, whatever the member is told of it. */
export function noteFault(failure: unknown): void {
  const fault = faultIn(failure)
  if (!fault || knownFaults.has(fault)) return
  knownFaults.add(fault)
  uncaughtErrorHandler(fault, 'Action')
}

export function watchForUncaughtErrors(): void {
  window.addEventListener('unhandledrejection', (event) => {
    event.preventDefault()
    uncaughtErrorHandler(event.reason, 'Unhandled rejection')
  })

  window.addEventListener('error', ({ message, filename, lineno, colno, error }) => {
    // Not translated: the support team knows the alert by this word, and the catalogue may be what is broken.
    if (!HARMLESS.test(message)) alert(`Fehlermeldung:\n${message}\n${filename}\n${lineno}`)
    errorReporter.report(error, `window.onerror ${filename} ${lineno}:${colno}`)
  })
}
