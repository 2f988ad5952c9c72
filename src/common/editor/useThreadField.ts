import { effectScope, hasInjectionContext, ref, shallowRef, watch, type ShallowRef } from 'vue'
import { useDialog } from '@/ui/dialogs/dialogs'
import type { OpenForm } from '@/ui/fields/openForms'
import { waitingAt, wantedID } from '../form/kept/leftForms'
import type { WritingPlace } from './useWrittenForm'

interface Written {
  /** Such a form gives way to a left one only if the member has asked for that. */
  readonly isBegun: boolean
  /** The field then goes on with the next form. */
  readonly isOver: boolean
  readonly openForm: Pick<OpenForm, 'phase'>
  leave: () => void
}

/** By then, a thumb that was about to send what has gone has come down. */
const THUMB_MS = 1000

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

  /** Shows what else was written in the thread, or an empty form. */
  function takeNext(): void {
    form.value = open(waitingAt(address())?.ID)
  }

  /** Shows another form, by default an empty one. The words of the present one wait. */
  function turnTo(next = open()): void {
    form.value.leave()
    form.value = next
  }

  /** Call it when the member leaves the field. While they empty it, they would go on deleting in what comes in. */
  function refill(): void {
    // The focus may also go with the screen.
    const ID = screen.active && waitingAt(address())?.ID
    if (ID && (ID === wantedID.value || !form.value.isBegun)) turnTo(open(ID))
  }

  watch([() => waitingAt(address())?.ID, wantedID], refill)
  watch(
    () => form.value.isOver,
    (isOver) => {
      if (!isOver) return
      if (form.value.openForm.phase === 'saved') {
        // What has turned out to have arrived goes by itself. Nothing else must come under the thumb that was about to send it.
        form.value = open()
        setTimeout(refill, THUMB_MS)
      } else takeNext()
    },
    { flush: 'sync' },
  )

  return { form, focusRequests, takeNext, turnTo, refill }
}
