import { createFormInput } from '@/common/form/formInput'
import { SCHEDULE_FIELDS } from '../model/schedule'
import { createFormFiller } from './fillForm'
import { createFormAttachments } from './formAttachments'
import type { FormParams } from './formParams'
import { createFormState, enforceRights } from './formState'
import { createScheduleRules } from './scheduleRules'
import { createTypeRules } from './typeRules'

/** The model with the transitions that keep it consistent. It knows nothing of the screen. */
export function createForm(params: FormParams) {
  const state = createFormState(params)
  const attachments = createFormAttachments(state, () => input.hasChanged('checklist'))
  const input = createFormInput(() => state.form, {
    beside: attachments.contents,
    choice: SCHEDULE_FIELDS,
    text: 'body',
    demand: () => enforceRights(state),
  })
  const types = createTypeRules(state, input)
  const schedule = createScheduleRules(state.form)
  const filler = createFormFiller(state, input, types, attachments)
  const { uploadApi, prepareFiles, part } = attachments
  const record = { form: state.form, input, uploadApi, prepareFiles, part }
  return { ...record, state, types, schedule, attachments, filler }
}
