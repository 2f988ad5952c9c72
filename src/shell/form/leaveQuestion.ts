/*
 * Turns a form's question into the config of the confirm dialog that asks it. Words the question
 * brings along win over the defaults, which differ by whether the form stands in a dialog.
 */
import { t } from '@/i18n/lang'
import { truncate } from '@/lib/text'
import type { ConfirmButton, ConfirmDialogConfig } from '@/ui/dialogs/confirmConfig'
import type { OpenDialog } from '@/ui/dialogs/dialogs'
import { titleOf } from '@/ui/dialogs/stack/dialogTitle'
import type { LeaveQuestion } from '@/ui/fields/openForms'

const EXCERPT_LENGTH = 120

export function configOf(question: LeaveQuestion, formDialog?: OpenDialog): ConfirmDialogConfig {
  const { excerpt, saveDraft, primary } = question
  let text = formDialog
    ? t('Do you want to discard your changes?', 'mobileApp')
    : t('Do you really want to leave and discard your post?', 'home')
  if (saveDraft) text += ` ${t('You can save your progress as a draft to continue later.', 'home')}`
  // Callers tell the answers apart by these IDs, whatever the labels say: 'cancel' can read "Try
  // again". The 'draft' button is dropped below when the question has no `saveDraft`.
  const buttons: ConfirmButton[] = [
    { id: 'delete', text: question.discardText ?? t('Discard', 'home'), variant: 'danger' },
    { id: 'draft', text: question.draftText ?? t('Save draft', 'home') },
    { id: 'cancel', text: question.stayText ?? t('Stay', 'home') },
  ]

  return {
    headline: question.headline ?? (formDialog && titleOf(formDialog)) ?? t('Exit', 'home'),
    text: [excerpt && `“${truncate(excerpt, EXCERPT_LENGTH)}”`, question.hintText ?? text]
      .filter(Boolean)
      .join('\n\n'),
    buttons: buttons
      .filter(({ id }) => id !== 'draft' || saveDraft)
      .map((button) => (button.id === primary ? { ...button, variant: 'primary' } : button)),
  }
}
