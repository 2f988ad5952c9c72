import { t } from '@/i18n/lang'
import type { ConfirmButton, ConfirmDialogConfig } from '@/ui/dialogs/confirmConfig'

/** A further answer to the question. It fails by throwing or by giving false, and the member then stays. */
export interface CustomAction {
  button: ConfirmButton
  actionFunction: () => unknown
  /** The member stays on the form even when the action succeeds. */
  preventDismiss?: boolean
}

export interface LeaveQuestion {
  headline?: string
  hintText?: string
  discardText?: string
  stayText?: string
  /** Adds "Save draft". The member leaves once it has succeeded, so it must return its promise. */
  saveDraft?: () => unknown
  /** With `saveDraft`, turns "Discard" into "Delete draft". */
  deleteCurrentDraft?: () => unknown
  customActions?: readonly CustomAction[]
}

/** The dialog in the current language, and the action behind each of its extra buttons. */
export function buildQuestion(question: LeaveQuestion): {
  config: ConfirmDialogConfig
  actions: CustomAction[]
} {
  const { saveDraft, deleteCurrentDraft } = question
  const actions = [...(question.customActions ?? [])]
  let text = t('Do you really want to leave and discard your post?', 'home')
  if (saveDraft) {
    actions.unshift({ button: { id: 'draft', text: t('Save draft', 'home') }, actionFunction: saveDraft })
    text += ` ${t('You can save your progress as a draft to continue later.', 'home')}`
  }
  const discard = saveDraft && deleteCurrentDraft ? t('Delete draft', 'templates') : t('Discard', 'home')

  return {
    actions,
    config: {
      headline: question.headline ?? t('Exit', 'home'),
      text: question.hintText ?? text,
      buttons: [
        { id: 'delete', text: question.discardText ?? discard, variant: 'danger' },
        ...actions.map(({ button }) => button),
        { id: 'cancel', text: question.stayText ?? t('Stay', 'home') },
      ],
    },
  }
}
