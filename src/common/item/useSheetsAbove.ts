import { hasInjectionContext, watch } from 'vue'
import { meansNotFound } from '@/core/http/meansNotFound'
import { dialogs, useDialog } from '@/ui/dialogs/dialogs'
import { openForms } from '@/ui/fields/openForms'
import { closeAsGone } from '../form/kept/keptForms'
import type { ItemRead } from './useItemRead'

/** With an item that is gone go the sheets that were opened from it, such as one for a result. */
export function useSheetsAbove({ failure }: Pick<ItemRead<unknown>, 'failure'>): void {
  const page = hasInjectionContext() ? useDialog() : undefined

  function closeAll(): void {
    const above = dialogs.stack.slice(page ? dialogs.stack.indexOf(page) + 1 : 0)
    for (const form of [...openForms]) if (form.dialog && above.includes(form.dialog)) closeAsGone(form)
  }
  // Before the page is left: it would ask about them.
  watch(failure, (reason) => meansNotFound(reason) && closeAll(), { flush: 'sync' })
}
