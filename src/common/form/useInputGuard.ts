import { useLossPreventer } from '@/shell/form/lossPreventer'
import { useOpenForm } from '@/ui/fields/openForms'
import { createFormInput, type InputOptions } from './formInput'

/** Asks before a sheet or another small form is left with input. `fields` gives all that the member can change. */
export function useInputGuard<Form extends object>(
  fields: () => Form,
  options?: InputOptions<NoInfer<Form>>,
) {
  const input = createFormInput(fields, options)
  input.join(useOpenForm())
  useLossPreventer({ isDirty: input.hasEntries })
  return input
}
