import type { FormInput } from '@/common/form/formInput'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { VISIBILITY, type TaskFormRecord } from '../model/formRecord'
import { acceptanceOf, optionsOf } from '../model/typeDefaults'
import type { FormState } from './formState'

export type RecipientRules = ReturnType<typeof createRecipientRules>

/** What the rights demand of a new item. */
export function enforceRights({ form, may, params }: FormState): void {
  if (params.edit || !rights.isResolved) return
  if (!may.value.allowCreateOthers) {
    form.recipientList = [user.get()]
    form.public = Math.min(form.public, VISIBILITY.public)
  }
  if (!may.value.allowNotPublic) form.public = Math.max(form.public, VISIBILITY.public)
}

/** Who the item is for, and whether one of them has to accept it. */
export function createRecipientRules({ form, kind, path, params }: FormState, input: FormInput) {
  /** A stored item says itself whether it has to be accepted. */
  let isSettled = params.edit !== undefined

  function settleAcceptance(): void {
    const { isTask, tool } = kind.value
    const isDemanded = !isTask && optionsOf(path.value).needsAcception
    if (!isSettled) input.fill(() => (form.needsAcception = acceptanceOf(form, isDemanded, tool)))
  }

  return {
    settleAcceptance,
    keepAcceptance: (): void => {
      isSettled = true
    },

    /** Says who the item is for, who may read it, or how many have to do it. */
    setReach: (reach: Partial<Pick<TaskFormRecord, 'recipientList' | 'public' | 'taskType'>>): void => {
      Object.assign(form, reach)
      settleAcceptance()
    },
  }
}
