import { useLossPreventer } from '@/shell/form/lossPreventer'
import { createFormInput } from './formInput'

/** Asks before a sheet or another small form is left with input. `contents` gives all that the member can change. */
export function useInputGuard(contents: () => object) {
  const input = createFormInput(contents)
  return { ...input, ...useLossPreventer({ isDirty: input.hasEntries }) }
}
