import { useLossPreventer } from '@/shell/form/lossPreventer'
import { createFormInput } from './formInput'

/** Asks before a sheet or another small form is left with input. `fields` gives all that the member can change. */
export function useInputGuard(...options: Parameters<typeof createFormInput>) {
  const input = createFormInput(...options)
  useLossPreventer({ isDirty: input.hasEntries })
  return input
}
