/*
 * Picks the one section to unfold for a set of errors, where the publish time wins over the
 * deadline.
 */
import { useFormFolds } from '@/common/form/useFormFolds'
import type { FormErrors } from '../model/validate'

export type SectionName =
  | 'accordionDeadline'
  | 'accordionRemind'
  | 'accordionOptional'
  | 'accordionObservers'
  | 'accordionNotifications'
  | 'accordionEscalation'

export function useSections() {
  const folds = useFormFolds<SectionName>()

  return {
    ...folds,
    // Follows the spread, so it replaces the `showErrors` of `folds`.
    showErrors: ({ publishTime, deadline }: FormErrors): void =>
      folds.showErrors(publishTime ? 'accordionOptional' : deadline ? 'accordionDeadline' : undefined),
  }
}
