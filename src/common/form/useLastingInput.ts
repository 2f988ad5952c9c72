import { onBeforeUnmount, toValue, type MaybeRefOrGetter } from 'vue'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import { useOpenForm } from '@/ui/fields/openForms'
import type { TemplateRecord } from '../templates/templateRecord'
import type { UploadApi } from '../uploads/uploads'
import type { FormInput } from './formInput'
import { putAside, reopenForm } from './keptForms'
import { forgetLeft, leftForms, type KeptInput, type WayBack } from './leftForms'

/** What is entered beside the fields, such as a checklist. */
export interface LastingPart {
  read(): object | undefined
  put(stored: object): void
}

interface LastingInput<Form extends object> {
  /** Reactive. Its fields have the names that `input` knows them by. */
  form: Form
  input: FormInput
  uploadApi?: MaybeRefOrGetter<UploadApi>
  part?: LastingPart
  /** The draft that the form goes on with. */
  draft?: () => TemplateRecord | undefined
}

/** What leads back to the screen on show, and the form that it is to take up again. */
function readAddress(): WayBack & { reopened: unknown } {
  const { path, query } = router.currentRoute.value
  const { intentID, draftIntentID, intentCreatedID, intentCreatedType, reopened, ...rest } = query
  const intent = quivoraIntent.get(String(intentID))
  return {
    address: router.resolve({ path, query: rest }).fullPath,
    before: appHistory.get(-2),
    intent: intent && { type: intent.type, infos: intent.infos },
    reopened,
  }
}

/**
 * What has been entered in the calling screen's form, with its files. It outlives the screen, which takes it up again: after a
 * save that has failed when the member was gone, or on the way back from a form that this one gives way to.
 */
export function useKeptInput<Input extends object>(create: () => Input, isGivingWay?: () => boolean): Input {
  const open = useOpenForm()
  const { reopened, ...way } = readAddress()
  const left = leftForms.value.find(
    ({ ID, live, address }) => live && (ID === reopened || address === way.address),
  )
  if (left) forgetLeft(left.ID)
  // Only the screen of that address has left anything there.
  const input = (left?.live?.() as Input | undefined) ?? create()
  open.keep = () => ({ ...way, live: () => input })
  open.reopen = () => reopenForm(open)
  if (isGivingWay) onBeforeUnmount(() => isGivingWay() && putAside(open))
  return input
}

/**
 * Keeps what the member enters in the calling form, with its files, also beyond the end of the app. The function returned
 * puts in what an earlier run has left. Call it when the form is filled.
 */
export function useLastingInput<Form extends object>({
  form,
  input,
  uploadApi,
  part,
  draft = () => undefined,
}: LastingInput<Form>): () => void {
  const open = useOpenForm()
  const { reopened, ...way } = readAddress()
  const continued = draft()?.ID
  const left = leftForms.value.find(
    ({ ID, draft: drafted }) => ID === reopened || (drafted && drafted.ID === continued),
  )
  const keepLive = open.keep
  /** Also a field that is as it was again, since the draft may be older. */
  const entered: Partial<Form> = {}

  open.keep = (): KeptInput => {
    Object.assign(entered, input.own(form))
    for (const name in entered) entered[name] = form[name]
    return {
      ...way,
      ...keepLive?.(),
      fields: entered,
      part: part?.read(),
      files: toValue(uploadApi)?.toKeep(),
      draft: draft(),
      isInDoubt: input.isInDoubt.value || open.phase !== 'open',
    }
  }

  return function restore() {
    if (!left) return
    Object.assign(form, left.fields)
    if (left.part) part?.put(left.part)
    if (left.files) toValue(uploadApi)?.restore(left.files)
    input.isInDoubt.value ||= left.isInDoubt ?? false
    forgetLeft(left.ID)
  }
}
