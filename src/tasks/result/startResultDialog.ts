import { errorHandler } from '@/core/errors/errorHandler'
import { setResultRequiredCallback } from '../actions/statusAction'

/** A start-up step. The dialog brings the editor and the pickers with it, so it is loaded on first use. */
export function startResultDialog(): void {
  setResultRequiredCallback((...question) =>
    import('./taskResultModal').then(
      ({ taskResultModal }) => taskResultModal(...question),
      (failure: unknown) => {
        errorHandler.errorMessage(failure)
        return { status: 'failed' }
      },
    ),
  )
}
