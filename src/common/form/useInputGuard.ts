import { useLossPreventer } from '@/shell/form/lossPreventer'
import { useOpenForm } from '@/ui/fields/openForms'
import { createFormInput } from './formInput'

/** Asks before a sheet or another small form is left with input. `fields` gives all that the member can change. */
export function useInputGuard(...options: Parameters<typeof createFormInput>) {
  const input = createFormInput(...options)
  input.join(useOpenForm())
  useLossPreventer({ isDirty: input.hasEntries })
  return input
}
