import {
  effectScope,
  getCurrentScope,
  onScopeDispose,
  ref,
  shallowRef,
  watch,
  type EffectScope,
  type ShallowRef,
} from 'vue'
import type { OpenDialog } from '@/ui/dialogs/dialogs'
import { waitingAt, wantedID } from '../form/leftForms'
import type { WritingPlace } from './useWrittenForm'

interface Written {
  /** What the member has begun must not give way unasked. */
  readonly isBegun: boolean
  letGo: () => void
}

/**
 * The field at the foot of a thread. It holds one open form, which `use` makes by `useWrittenForm`. All else that was written
 * there waits in `leftForms`, under the thread's address, until the field is free or the member asks for it.
 */
export function useThreadField<Form extends Written>(
  address: () => string,
  use: (place: WritingPlace) => Form,
  dialog?: OpenDialog,
) {
  const screen = getCurrentScope()
  const scopes = new Map<Form, EffectScope>()
  /** Rises whenever the field should take the focus, with the caret at its end. */
  const focusRequests = ref(0)
  const form: ShallowRef<Form> = shallowRef(open(waitingAt(address())?.ID))

  function open(leftID?: string): Form {
    // What is on its way goes on when the screen has gone.
    const scope = effectScope(true)
    const opened: Form | undefined = scope.run(() =>
      use({
        address,
        dialog,
        leftID,
        hasNext: () => opened !== form.value && form.value.isBegun,
        onDiscard: () => opened === form.value && screen?.active && discard(),
      }),
    )
    if (!opened) throw new Error('The scope has ended')
    scopes.set(opened, scope)
    if (leftID && leftID === wantedID.value) {
      wantedID.value = undefined
      focusRequests.value++
    }
    return opened
  }

  /** Its place goes. What is on its way goes on, and what has not been sent waits for its author. */
  function leave(one: Form): void {
    scopes.get(one)?.stop()
    scopes.delete(one)
  }

  /** Nobody needs it any more. */
  function end(one: Form): void {
    one.letGo()
    leave(one)
  }

  /** Has another form stand in the field: by default with what else was written there. */
  function show(next = open(waitingAt(address())?.ID)): void {
    form.value = next
  }

  function discard(): void {
    end(form.value)
    show()
  }

  watch(
    () => {
      const ID = waitingAt(address())?.ID
      return ID === wantedID.value || !form.value.isBegun ? ID : undefined
    },
    (ID) => {
      if (!ID) return
      leave(form.value)
      show(open(ID))
    },
  )
  onScopeDispose(() => [...scopes.keys()].forEach(leave))

  return { form, focusRequests, open, show, leave, end, discard }
}
