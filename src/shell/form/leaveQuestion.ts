import { t } from '@/i18n/lang'
import type { ConfirmButton, ConfirmDialogConfig } from '@/ui/dialogs/confirmConfig'
import type { OpenDialog } from '@/ui/dialogs/dialogs'
import { titleOf } from '@/ui/dialogs/stack/dialogTitle'

/** A further answer to the question. It fails by throwing or by giving false, and the member then stays. */
export interface CustomAction {
  button: ConfirmButton
  actionFunction: () => unknown
  /** The member stays on the form even when the action succeeds. */
  preventDismiss?: boolean
}

export interface LeaveQuestion {
  /** By default the title of the form's dialog. */
  headline?: string
  hintText?: string
  /** The beginning of what would be lost, for a form of which a screen may hold several. */
  excerpt?: string
  discardText?: string
  stayText?: string
  /** Adds "Save draft". The member leaves once it has succeeded, so it must return its promise. */
  saveDraft?: () => unknown
  /** With `saveDraft`, turns "Discard" into "Delete draft". */
  deleteCurrentDraft?: () => unknown
  customActions?: readonly CustomAction[]
  /** Shows the form again as it was, if a save fails after the member has left. False if they stay where they are. */
  reopen?: () => Promise<boolean>
  /** Told which button the member left by. */
  onDismiss?: (buttonID: string) => void
}

/** The dialog in the current language, and the action behind each of its extra buttons. */
export function buildQuestion(
  question: LeaveQuestion,
  formDialog?: OpenDialog,
): {
  config: ConfirmDialogConfig
  actions: CustomAction[]
} {
  const { saveDraft, deleteCurrentDraft } = question
  const actions = [...(question.customActions ?? [])]
  let text = formDialog
    ? t('Do you want to discard your changes?', 'mobileApp')
    : t('Do you really want to leave and discard your post?', 'home')
  if (saveDraft) {
    actions.unshift({ button: { id: 'draft', text: t('Save draft', 'home') }, actionFunction: saveDraft })
    text += ` ${t('You can save your progress as a draft to continue later.', 'home')}`
  }
  const discard = saveDraft && deleteCurrentDraft ? t('Delete draft', 'templates') : t('Discard', 'home')

  return {
    actions,
    config: {
      headline: question.headline ?? (formDialog && titleOf(formDialog)) ?? t('Exit', 'home'),
      text: [question.excerpt, question.hintText ?? text].filter(Boolean).join('\n\n'),
      buttons: [
        { id: 'delete', text: question.discardText ?? discard, variant: 'danger' },
        ...actions.map(({ button }) => button),
        { id: 'cancel', text: question.stayText ?? t('Stay', 'home') },
      ],
    },
  }
}
