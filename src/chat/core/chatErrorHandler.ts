import { errorReporter } from '@/core/errors/errorReporter'

/** For what fails without the member having asked for it: notes the failure for the error report. */
export function reportError(context: string, message: string): (error: unknown) => void {
  return (error) => {
    console.error(message.trim(), String(error))
    errorReporter.report(error, context, message)
  }
}

/** For what the member has asked for, and is told of where they are looking. */
export function reportAndThrow(context: string, message: string): (error: unknown) => never {
  const report = reportError(context, message)
  return (error) => {
    report(error)
    throw error
  }
}
