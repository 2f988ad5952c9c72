import { setResultRequiredCallback } from '../actions/statusAction'

/** A start-up step. The dialog brings the editor and the pickers with it, so it is loaded on first use. */
export function startResultDialog(): void {
  setResultRequiredCallback(async (...question) => {
    const { taskResultModal } = await import('./taskResultModal')
    return taskResultModal(...question)
  })
}
