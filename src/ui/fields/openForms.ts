import {
  getCurrentInstance,
  getCurrentScope,
  hasInjectionContext,
  inject,
  onScopeDispose,
  provide,
  shallowReactive,
  watch,
  type EffectScope,
  type InjectionKey,
} from 'vue'
import { appLock } from '@/lib/appLock'
import { uuid } from '@/lib/uuid'
import { dialogs, useDialog, type OpenDialog } from '../dialogs/dialogs'

export interface LeaveQuestion {
  /** By default the title of the form's dialog. */
  headline?: string
  hintText?: string
  /** The words by which the member knows what they have entered. There may be several forms of a kind. */
  excerpt?: string
  discardText?: string
  stayText?: string
  /** Adds "Save draft". It fails by throwing or by giving false, and the member then stays. */
  saveDraft?: () => unknown
  /** By default "Save draft". */
  draftText?: string
  /** What follows once the member has left by "Discard". */
  onDiscard?: () => unknown
  /** The button that stands out. */
  primary?: 'draft' | 'cancel'
  /** The form keeps its input on the phone by itself. */
  isKept?: boolean
}

export interface OpenForm {
  /** Stays the same when it is opened again. */
  ID: string
  /** That of the component which the form belongs to. */
  readonly scope: EffectScope | undefined
  /** The dialog that it stands in. Nothing for a screen's own. */
  readonly dialog: OpenDialog | undefined
  /**
   * "waiting" for what it is filled with, "checking" what was entered, "sending" it. It may be "left" meanwhile. One that is
   * "drafting" is left once its draft is saved. A "saved" one is only still there until the next screen is, and so is one that is
   * put "aside".
   */
  phase: 'open' | 'waiting' | 'checking' | 'sending' | 'left' | 'drafting' | 'saved' | 'aside'
  /** The last try to send it was not answered, so it may have been saved. */
  isInDoubt?: boolean
  /** Comes before it is left. Nothing while there is nothing to lose. */
  question?: () => LeaveQuestion | undefined
  /** What it takes to fill it again, for a form that can be opened anew. */
  keep?: () => object
  /** Those that are to go with it. An address tells where one lies on the phone. */
  files?: () => readonly { title: string; file?: File | string }[]
  /** Shows it again as it was, once it has been left. A form with drafts needs none. */
  reopen?: () => Promise<unknown>
  /** The member leaves it for another form that it needs, and finds it as it was when they come back. */
  giveWay?: () => void
  /**
   * For a form whose place takes the next one while this is being sent, so that nothing around it is held: whether the member
   * has begun that one. After a failure this one then counts as left.
   */
  hasNext?: () => boolean
}

const FORM_AROUND: InjectionKey<OpenForm> = Symbol('form')

/** The form that the calling part of it stands in. */
export const useFormAround = (): OpenForm | undefined => inject(FORM_AROUND, undefined)

export const openForms = shallowReactive(new Set<OpenForm>())

/** What the calling component's form is doing. Its steps share one record. */
export function useOpenForm(dialog = hasInjectionContext() ? useDialog() : undefined): OpenForm {
  const scope = getCurrentScope()
  const present = [...openForms].find((form) => form.scope === scope)
  if (present) return present

  const form = shallowReactive<OpenForm>({ ID: uuid.generate(), scope, dialog, phase: 'open' })
  openForms.add(form)
  if (getCurrentInstance()) provide(FORM_AROUND, form)
  if (dialog) outlast(dialog, form)
  onScopeDispose(() => {
    if (form.phase === 'sending') form.phase = 'left'
    else if (form.phase !== 'left') endForm(form)
  })
  return form
}

/** A dialog that is left while its form is being sent stays out of sight until that has ended, and can be shown again as it was. */
function outlast(dialog: OpenDialog, form: OpenForm): void {
  watch(
    () => dialogs.stack.includes(dialog),
    (isOnShow) => {
      if (!isOnShow && form.phase === 'sending') form.phase = 'left'
    },
    { flush: 'sync' },
  )
  form.reopen = async () => {
    await appLock.gone()
    form.phase = 'open'
    dialogs.reopen(dialog)
  }
  onScopeDispose(() => (form.reopen = undefined))
}

/** Those that are out of sight. */
export const leftDialogs = (): OpenDialog[] =>
  [...openForms].flatMap(({ phase, dialog }) => (phase === 'left' && dialog ? [dialog] : []))

/** Nothing that the form still waits for goes on. */
export function endForm(form: OpenForm): void {
  form.phase = 'open'
  openForms.delete(form)
}

const isIn =
  (...phases: readonly OpenForm['phase'][]) =>
  ({ phase }: OpenForm): boolean =>
    phases.includes(phase)

/** The server may have it at any moment. */
const isOnItsWay = isIn('sending', 'left')
/** It has neither been sent nor left yet, and may never be. */
const isPending = isIn('waiting', 'checking', 'drafting')
/** Whoever leaves now is not asked about it. */
export const isLetGo = isIn('left', 'saved', 'aside')
const isSaved = isIn('saved')
/** What is entered now would go nowhere. */
const takesNoInput = isIn('waiting', 'sending', 'drafting', 'saved')

/** Takes back "Send" or "Save draft", which may wait for ever. */
export function callOff(...forms: readonly OpenForm[]): void {
  for (const form of forms.filter(isPending)) form.phase = 'open'
}

export const mayHaveArrived = (form: OpenForm): boolean => form.isInDoubt === true || isOnItsWay(form)

/** What has not reached the server: on its way, or still to be sent. */
export const unsavedForms = (): OpenForm[] =>
  [...openForms].filter((form) => isOnItsWay(form) || (!isSaved(form) && form.question?.()))

/** Whether what stands in this dialog, or in the screen itself, takes no input. */
export const isHeldIn = (dialog: OpenDialog | undefined): boolean =>
  [...openForms].some((form) => form.dialog === dialog && !form.hasNext && takesNoInput(form))

/** Whether the screen's own form is saved, and about to be left. */
export const isScreenSaved = (): boolean => [...openForms].some((form) => !form.dialog && isSaved(form))
