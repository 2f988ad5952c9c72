import { onBeforeUnmount } from 'vue'
import { useOpenForm } from '@/ui/fields/openForms'
import { putAside, readAddress, reopenForm } from './keptForms'
import { forgetLeft, leftForms } from './leftForms'
import { useStoredInput, type StoredInput } from './useStoredInput'

/**
 * Makes what the member enters in the calling screen's form. It outlives the screen, which takes it up again: after a save that
 * has failed when the member was gone, or on the way back from a form that this one gives way to. What has a `form` outlives the
 * app as well. Input with a password has none.
 */
export function useLastingInput<Input extends object>(
  create: () => Input & Partial<StoredInput>,
  isGivingWay?: () => boolean,
): Input {
  const open = useOpenForm()
  const { reopened, ...way } = readAddress()
  const left = leftForms.value.find(
    ({ ID, live, address }) => live && (ID === reopened || address === way.address),
  )
  if (left) forgetLeft(left.ID)
  // Only the screen of that address has left anything there.
  const entered = (left?.live?.() as ReturnType<typeof create> | undefined) ?? create()
  open.keep = () => ({ ...way, live: () => entered })
  open.reopen = () => reopenForm(open)
  if (isGivingWay) onBeforeUnmount(() => isGivingWay() && putAside(open))
  const { form, input } = entered
  if (form && input) useStoredInput({ ...entered, form, input })()
  return entered
}
