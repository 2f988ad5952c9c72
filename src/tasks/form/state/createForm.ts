import { createFormInput } from '@/common/form/formInput'
import { createFormFiller } from './fillForm'
import { createFormAttachments } from './formAttachments'
import type { FormParams } from './formParams'
import { createFormState } from './formState'
import { createRecipientRules } from './recipientRules'
import { createScheduleRules } from './scheduleRules'
import { createTypeRules } from './typeRules'

/** The model with the transitions that keep it consistent. It knows nothing of the screen. */
export function createForm(params: FormParams) {
  const state = createFormState(params)
  const recipients = createRecipientRules(state)
  const types = createTypeRules(state, recipients)
  const schedule = createScheduleRules(state.form)
  const attachments = createFormAttachments(state, () => input.hasChanged('checklist'))
  const input = createFormInput(() => ({ ...state.form, ...attachments.contents() }))
  const filler = createFormFiller(state, { recipients, types, attachments, input })
  return { state, recipients, types, schedule, attachments, input, filler }
}
