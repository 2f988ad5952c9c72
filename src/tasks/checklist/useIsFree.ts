import { computed, hasInjectionContext, type ComputedRef } from 'vue'
import { isLeaving } from '@/core/navigation/nextScreen'
import { dialogs, useDialog } from '@/ui/dialogs/dialogs'
import { useTextFocus } from '@/ui/fields/useTextFocus'

/** Whether the member neither types, nor leaves, nor has anything else open. Nothing comes before them by itself until then. */
export function useIsFree(): ComputedRef<boolean> {
  const isTyping = useTextFocus()
  const dialog = hasInjectionContext() ? useDialog() : undefined
  return computed(() => !isTyping.value && !isLeaving.value && dialogs.top === dialog)
}
