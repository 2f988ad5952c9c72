import { effectScope, hasInjectionContext, ref, shallowRef, watch, type ShallowRef } from 'vue'
import { useDialog } from '@/ui/dialogs/dialogs'
import { waitingAt, wantedID } from '../form/leftForms'
import type { WritingPlace } from './useWrittenForm'

interface Written {
  /** What the member has begun must not give way unasked. */
  readonly isBegun: boolean
  readonly isOver: boolean
  leave: () => void
}

/**
 * The field at the foot of a thread. It holds one open form, which `use` makes by `useWrittenForm`. All else that was written
 * there waits in `leftForms`, under the thread's address, until the field is free or the member asks for it.
 */
export function useThreadField<Form extends Written>(
  address: () => string,
  use: (place: WritingPlace) => Form,
) {
  const screen = effectScope()
  const dialog = hasInjectionContext() ? useDialog() : undefined
  /** Rises whenever the field should take the focus, with the caret at its end. */
  const focusRequests = ref(0)
  const form: ShallowRef<Form> = shallowRef(open(waitingAt(address())?.ID))

  function open(leftID?: string): Form {
    const hasNext = () => opened !== form.value && form.value.isBegun
    const opened: Form | undefined = screen.run(() =>
      effectScope().run(() => use({ address, dialog, leftID, hasNext })),
    )
    if (!opened) throw new Error('The screen has gone')
    if (leftID && leftID === wantedID.value) {
      wantedID.value = undefined
      focusRequests.value++
    }
    return opened
  }

  /** Has another form stand in the field: by default with what else was written there. */
  function show(next = open(waitingAt(address())?.ID)): void {
    form.value = next
  }

  /** What stands in the field waits, and gives way to what was left under that ID, or to something new. */
  function turnTo(leftID?: string): void {
    form.value.leave()
    show(open(leftID))
  }

  watch(
    () => {
      const ID = waitingAt(address())?.ID
      return ID === wantedID.value || !form.value.isBegun ? ID : undefined
    },
    (ID) => ID && turnTo(ID),
  )
  watch(
    () => form.value.isOver,
    (isOver) => isOver && show(),
    { flush: 'sync' },
  )

  return { form, focusRequests, show, turnTo }
}
