import { errorReporter } from '@/core/errors/errorReporter'

/** For what fails without the member having asked for it: notes the failure for the error report. */
export function reportError(context: string, message: string): (error: unknown) => void {
  return (error) => {
    console.error(message.trim(), String(error))
    errorReporter.report(error, context, message)
  }
}
