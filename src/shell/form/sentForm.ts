import { hasInjectionContext, onScopeDispose, shallowReactive } from 'vue'
import { failureText } from '@/core/errors/errorHandler'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { isOnline } from '@/core/session/connection'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { truncate } from '@/lib/text'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { DialogDismissed, unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { useDialog, type OpenDialog } from '@/ui/dialogs/dialogs'
import { titleOf } from '@/ui/dialogs/stack/dialogTitle'
import { holdInput } from '@/ui/fields/heldInput'
import { pageHeader } from '../header/pageHeader'
import { holdPage } from './holdPage'
import { buildQuestion, type LeaveQuestion } from './leaveQuestion'

interface SentForm {
  dialog: OpenDialog | undefined
  isSending: () => boolean
  /** The member goes on while it is being sent. `question` says what can be done with the input. */
  leave: (question: LeaveQuestion) => void
}

/** How a form that has been left is spoken of, after a failure. */
export interface SentFormWords {
  /** The words by which the member knows what they have entered. There may be several forms of a kind. */
  excerpt?: () => string
  /** What the server has refused, if the form can tell. */
  reasonOf?: (failure: unknown) => string | undefined
}

const EXCERPT_LENGTH = 80

const forms = shallowReactive(new Set<SentForm>())

/** The form in that dialog, or the screen's own, if it is on its way. */
export const sentFormIn = (dialog: OpenDialog | undefined): SentForm | undefined =>
  [...forms].find((form) => form.dialog === dialog && form.isSending())

/** What a member is asked who leaves a form while it is being sent. */
export function questionWhileSending(
  form: SentForm,
  question: LeaveQuestion,
): ReturnType<typeof buildQuestion> {
  const headline = (form.dialog && titleOf(form.dialog)) ?? pageHeader.title
  const leave = { id: 'leave', text: t('Leave', 'mobileApp') }
  return {
    actions: [{ button: leave, actionFunction: () => form.leave({ ...question, headline }) }],
    config: {
      headline,
      text: t('This is still being saved. You can leave, and it will go on.', 'mobileApp'),
      buttons: [leave, { id: 'cancel', text: t('Wait', 'attachments'), variant: 'primary' }],
    },
  }
}

function textAbout(failure: unknown, { reasonOf }: SentFormWords): string {
  if (failure instanceof LostAnswer) return failureText(failure)
  const text = t('This has not been saved. What you have entered is still here.', 'mobileApp')
  // A question of the save itself may have ended with the screen.
  return failure instanceof DialogDismissed
    ? text
    : `${text}\n\n${reasonOf?.(failure) ?? failureText(failure)}`
}

/** Resolves if it is to be tried again, and rejects once the input has been given up or kept elsewhere. */
async function askAfterFailure(
  failure: unknown,
  question: LeaveQuestion,
  words: SentFormWords,
): Promise<void> {
  const { reopen, customActions = [] } = question
  const edit = reopen && { button: { id: 'edit', text: t('Edit', 'mobileApp') }, actionFunction: reopen }
  const excerpt = words.excerpt?.()
  const { config, actions } = buildQuestion({
    ...question,
    excerpt: excerpt && `“${truncate(excerpt, EXCERPT_LENGTH)}”`,
    hintText: textAbout(failure, words),
    stayText: t('Try again', 'mobileApp'),
    customActions: edit ? [...customActions, edit] : customActions,
  })
  const buttons = config.buttons.map((button): ConfirmButton =>
    button.id === 'cancel' ? { ...button, variant: 'primary' } : button,
  )
  const id = (await unlessDismissed(confirmModal.open({ ...config, buttons, outlivesScreen: true })))?.id
  const action = actions.find(({ button }) => button.id === id)
  if (action) {
    let latest = failure
    const isDone = await Promise.resolve(action.actionFunction()).catch((reason: unknown) => {
      latest = reason
      return false
    })
    if (isDone === false) return askAfterFailure(latest, question, words)
  }
  if (id === 'delete' && question.saveDraft) await question.deleteCurrentDraft?.()
  if (id === 'delete' || action || userCore.isCleared()) throw new DialogDismissed('given up')
}

/**
 * For a form that sends what the member has entered. While it does, its fields are held, and whoever leaves it hears that it
 * is on its way. The function returned sends it: after a failure that finds the member gone, they decide what becomes of
 * their input.
 */
export function useSentForm(isSending: () => boolean, isSaved = () => false, words: SentFormWords = {}) {
  let left: LeaveQuestion | undefined
  let isGone = false
  const form: SentForm = {
    dialog: hasInjectionContext() ? useDialog() : undefined,
    isSending,
    leave: (question) => (left = question),
  }
  holdInput(() => isSending() || isSaved(), isSaved)
  forms.add(form)
  onScopeDispose(() => {
    isGone = true
    forms.delete(form)
  })

  async function attempt<Saved>(send: () => Promise<Saved>): Promise<Saved> {
    try {
      return await send()
    } catch (failure) {
      if (!isGone || !left) throw failure
      await askAfterFailure(failure, left, words)
      // Asked again before that, they could do nothing else.
      if (!isOnline()) await new Promise((resolve) => rootBus.once('online', resolve))
      return attempt(send)
    }
  }

  return function sendForm<Saved>(send: () => Promise<Saved>): Promise<Saved> {
    const work = attempt(send)
    const letPageGo = holdPage(() => true)
    work.then(letPageGo, letPageGo)
    return work
  }
}
