import { dialogs } from '@/ui/dialogs/dialogs'
import { placeOf } from './listPosition'
import { router } from './router'

/**
 * Call it when an action begins. What it returns tells, once the answer has come, whether the member is still there:
 * on the same screen, with nothing opened above it since. Only then may the answer lead them elsewhere.
 */
export function rememberPlace(): () => boolean {
  const place = placeOf(router.currentRoute.value)
  const stack = [...dialogs.stack]
  return () =>
    placeOf(router.currentRoute.value) === place && dialogs.stack.every((dialog) => stack.includes(dialog))
}
