import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { jsonToRecipients } from '@/shell/recipients/recipientSet'
import { toFlag } from '@/lib/wire'
import { VISIBILITY, type StateOptions } from '../model/formRecord'
import { acceptanceOf, inherited, optionsOf } from '../model/typeDefaults'
import type { FormState } from './formState'

export type RecipientRules = ReturnType<typeof createRecipientRules>

/** Who the item is for and how they work on it: what the type suggests, the rights allow and the member chooses. */
export function createRecipientRules({ form, kind, path, may, params, userIsDispatcher }: FormState) {
  /** The type decides the options until the member changes one, or a stored item brings its own. */
  let setAutoOptions = !params.edit

  function settleAcceptance(): void {
    const { isTask, tool } = kind.value
    if (setAutoOptions)
      form.needsAcception = acceptanceOf(form, !isTask && optionsOf(path.value).needsAcception, tool)
  }

  function enforceRights(): void {
    if (params.edit || !rights.isResolved) return
    if (!may.value.allowCreateOthers) {
      form.recipientList = [user.get()]
      form.public = Math.min(form.public, VISIBILITY.public)
    }
    if (!may.value.allowNotPublic) form.public = Math.max(form.public, VISIBILITY.public)
  }

  function takeDefaultRecipients(): void {
    const read = { activeOnly: true, zubID: form.zubID }
    const recipients = inherited(path.value, 'defaultRecipients')
    const observers = inherited(path.value, 'defaultObservers')
    if (recipients && (form.autoRecipients || !form.recipientList.length)) {
      form.recipientList = jsonToRecipients(recipients, read)
      form.autoRecipients = true
      if (toFlag(recipients.all)) form.public = VISIBILITY.everyone
    }
    if (observers && (form.autoObservers || !form.observers.length)) {
      form.observers = jsonToRecipients(observers, read)
      form.autoObservers = true
    }
  }

  return {
    enforceRights,
    followsType: () => setAutoOptions,

    /** After the category of a new item has changed. */
    followType: (): void => {
      const { isTask } = kind.value
      if (setAutoOptions && !isTask) Object.assign(form, optionsOf(path.value))
      takeDefaultRecipients()
      if (!isTask && !userIsDispatcher.value) form.autoRecipients = form.autoObservers = true
      enforceRights()
      settleAcceptance()
    },

    /** After a stored item has filled the form. */
    keepOptions: (): void => {
      setAutoOptions = false
      form.autoRecipients = form.autoObservers = false
      enforceRights()
    },

    setRecipients: (list: Recipient[]): void => {
      form.recipientList = list
      settleAcceptance()
    },

    setVisibility: (visibility: number): void => {
      form.public = visibility
      if (visibility === VISIBILITY.everyone) form.recipientList = []
      settleAcceptance()
    },

    setTaskType: (taskType: StateOptions['taskType']): void => {
      form.taskType = taskType
      settleAcceptance()
    },

    optionChanged: (changes: Partial<StateOptions>): void => {
      setAutoOptions = false
      Object.assign(form, changes)
    },
  }
}
