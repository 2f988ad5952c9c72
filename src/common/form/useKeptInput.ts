import { getCurrentInstance, onBeforeUnmount } from 'vue'
import { appHistory } from '@/core/navigation/appHistory'
import { routeParams } from '@/core/navigation/routeParams'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import { useOpenForm } from '@/ui/fields/openForms'
import { isDraft, isNewer } from '../templates/templatesApi'
import { OtherResponse } from '../sending/otherResponse'
import type { FormInput } from './formInput'
import { putAside, readAddress, reopenForm } from './kept/keptForms'
import { forgetLeft, keepWords, leftForms, type LeftForm, type LeftInput } from './kept/leftForms'

export interface KeptInput {
  /** The left form that this one takes up. */
  left?: LeftForm
  /** Puts back what was left, exactly as it was, and takes over what others have `saved` since. */
  resume: (saved: object) => void
  /** For a form that can't take in what was left: the member can then only read and copy that. */
  refuse: (fate?: 'gone') => void
}

interface Circumstances {
  /** The form changes an entry that fills it from the start. */
  isEdit?: boolean
  /** The form changes an entry that it has to read first, and calls `resume` after that. */
  isRead?: boolean
  /** What it is about, if the screen's heading does not say so. */
  title?: () => string | undefined
  /** It holds a password, and so ends with the app. */
  isSecret?: boolean
  /** For a form in a thread: the thread's address, which may not be the screen's, and the ID of the left form to take up. */
  thread?: { address: () => string; leftID?: string }
}

/**
 * Makes the input of the calling screen's form, and keeps it beyond the screen and the end of the app, until it is saved or let
 * go. A form that is opened again takes up what was left.
 */
export function useKeptInput<Parts extends { input: FormInput }>(
  create: () => Parts,
  { isEdit, isRead, title, isSecret, thread }: Circumstances = {},
): Parts & KeptInput {
  const form = useOpenForm()
  const { reopened, ...way } = readAddress()
  const [kind, leftID] = thread ? (['thread', thread.leftID] as const) : (['form', reopened] as const)
  const continued = quivoraIntent.get(String(routeParams.get('draftIntentID')))?.infos.draft
  const isIt = (one: LeftInput): one is LeftForm =>
    one.kind === kind &&
    (one.ID === leftID || Boolean(continued && one.draft && isDraft(one.draft)(continued)))
  const found = leftForms.value.find(isIt)
  form.noteTry(found?.tried)
  // Another phone has gone on with the draft, and what it has written is not to be replaced.
  const isOutdated = found?.draft && continued && isNewer(continued, found.draft)
  if (isOutdated) keepWords(found)
  const left = isOutdated ? undefined : found
  if (left) form.describe({ ID: left.ID })
  const live = left?.live?.().parts as Parts | undefined
  const parts = live ?? create()
  const { input } = parts
  input.join(form)
  const keep = () => (isSecret ? {} : input.keep())

  form.describe({
    title,
    reopen: () => reopenForm(form),
    onAside: () => appHistory.noteForReturn({ reopened: form.ID }),
    keep: (): Omit<LeftForm, 'ID' | 'run' | 'title' | 'words'> => ({
      kind,
      ...way,
      ...(thread && { address: thread.address() }),
      intent: way.intent ?? left?.intent,
      live: () => ({ parts, keep }),
      ...keep(),
    }),
  })
  if (getCurrentInstance()) onBeforeUnmount(() => form.phase === 'aside' && putAside(form))

  function resume(saved: object): void {
    if (left?.state && leftForms.value.includes(left)) {
      const isWhole = input.putBack({ ...left, state: left.state })
      // An earlier version of the app may have kept it, with a field that has gone since.
      if (isWhole) forgetLeft(left.ID)
      else keepWords(left)
    }
    try {
      input.catchUp(saved)
    } catch (warning) {
      // The save asks before it replaces anything.
      if (!(warning instanceof OtherResponse)) throw warning
    }
  }
  if (left && live) forgetLeft(left.ID)
  else if (left && !isRead && !continued) resume(isEdit ? input.keep().state.fields : {})
  return { ...parts, left, resume, refuse: (fate) => left && keepWords(left, fate) }
}
