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
import { DialogDismissed } from '../dialogs/DialogDismissed'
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
}

/** What the parts of a form say about it. */
interface FormFacts {
  /** Stays the same when it is opened again. */
  ID: string
  /** What it is about, if neither its dialog nor the screen's heading says so. */
  title?: () => string | undefined
  /** The words by which the member knows what they have entered. There may be several forms of a kind. */
  excerpt?: () => string
  /** What the member is asked before they leave the form. Undefined while there is nothing to lose. */
  question?: () => LeaveQuestion | undefined
  /** Whether there is anything to keep on the phone, also while `question` is undefined. */
  hasWords?: () => boolean
  /** All that the member can change. */
  contents?: () => object
  /**
   * What it sets as a whole, such as the text of one comment. A later form that has set the same makes up for one that was left on its
   * way.
   */
  sets?: () => string | undefined
  /** "Send" waits for it while the form is being filled. Gives false if it is not to be sent then. */
  whenFilled?: () => Promise<boolean> | undefined
  /** Plain data that fills the form when it is opened again. Each part of the form adds its own. */
  keep?: () => object
  /** The files to be sent. A text is the address of one on the phone. */
  files?: () => readonly { title: string; file?: File | string }[]
  /** Shows it again as it was, once the member has gone. A form with drafts needs none. */
  reopen?: () => Promise<unknown>
  /** Called when the form gives way to another one that it needs. Only a form that will be there again has it. */
  onAside?: () => unknown
  /**
   * Only for a form in a thread, whose field takes the next one while this is being sent, and so is never held: whether the
   * member has begun that one. If this one fails then, they are asked what becomes of it.
   */
  hasNext?: () => boolean
}

/** What was last sent, as plain data, which outlives the app. The server may have it. */
export interface SentTry {
  /** What it makes. Nothing for a change of what is there already. */
  kind?: string
  /** Only the member can look whether it has arrived. */
  isUnlisted?: boolean
  /** What the form said then, and so where it went. Not known of what another phone may have sent. */
  said?: object
  /** `said` has arrived. Otherwise it may have. */
  isKnown?: boolean
  /** When it was first sent, in Unix seconds of this phone. */
  time?: number
  /** The newest entry of its kind that the phone knew by then. */
  newestID?: number
  /** The hidden item of the form's draft. An entry that grows out of it may keep its ID. */
  draftID?: number
  /** The entry that it has made, once that is known. What was sent after that has changed it. */
  arrived?: { ID: number }
}

/** `docs/lists-and-forms.md` says which follows which. */
type Phase = 'editing' | 'waiting' | 'checking' | 'sending' | 'away' | 'drafting' | 'saved' | 'aside'

interface FormState extends FormFacts {
  /** That of the component which the form belongs to. */
  readonly scope?: EffectScope
  /** The dialog that it stands in. Nothing for a screen's own. */
  readonly dialog?: OpenDialog
  phase: Phase
  /** Nothing is asked about it any more: a later form has made up for it. */
  isOutdated: boolean
  /** There from the request on until the server has answered for good. */
  tried?: SentTry
}

/** What a member enters, and what they and the app are doing with it. Only its own steps change that. */
export type OpenForm = Readonly<FormState> & ReturnType<typeof stepsOf>

const present = shallowReactive(new Set<OpenForm>())
export const openForms: ReadonlySet<OpenForm> = present

function stepsOf(form: FormState) {
  /** Takes back "Send" or "Save draft", which may wait for ever. */
  function callOff(): void {
    if (isPending(form)) form.phase = 'editing'
  }

  return {
    describe({ keep, ...facts }: Partial<FormFacts>): void {
      const former = form.keep
      Object.assign(form, facts, keep && { keep: () => ({ ...former?.(), ...keep() }) })
    },

    /** Takes a step that comes before it is sent, and may never end. Rejects if it is not to be sent, or "Send" was called off. */
    async prepare(phase: 'waiting' | 'checking', step: () => unknown): Promise<void> {
      form.phase = phase
      const calledOff = new Promise((resolve) =>
        watch(() => form.phase !== phase, resolve, { once: true, flush: 'sync' }),
      )
      try {
        const isFine = (await Promise.race([step(), calledOff])) !== false
        if (!isFine || form.phase !== phase) throw new DialogDismissed('not to be sent')
      } finally {
        if (form.phase === phase) callOff()
      }
    },
    callOff,

    startSending(): void {
      form.phase = 'sending'
    },

    /** The member has gone. What is on its way goes on alone. */
    leave(): void {
      if (form.phase === 'sending') form.phase = 'away'
    },

    /** Nothing once the server has answered. */
    noteTry(tried?: SentTry): void {
      form.tried = tried
    },

    /** A form that was sent after it has set the same, and so made up for it. */
    markOutdated(): void {
      form.isOutdated = true
    },

    endSending(isSent: boolean): void {
      if (form.phase === 'sending') form.phase = isSent ? 'saved' : 'editing'
    },

    startDraft(): void {
      form.phase = 'drafting'
    },

    /** It takes input again, also after it was saved or the member had gone. */
    editOn(): void {
      form.phase = 'editing'
    },

    /** The member leaves it for another form that it needs, if it will be as it was when they come back. */
    giveWay(): void {
      if (!form.onAside) return
      form.phase = 'aside'
      form.onAside()
    },
  }
}

function createForm(place: Pick<FormState, 'scope' | 'dialog'>): OpenForm {
  const form: FormState = shallowReactive({
    ID: uuid.generate(),
    ...place,
    phase: 'editing',
    isOutdated: false,
  })
  return Object.assign(form, stepsOf(form))
}

/** Also calls off what the form still waits for. */
export function endForm(form: OpenForm): void {
  form.editOn()
  present.delete(form)
}

/** What goes to the server without a form on show, such as a photo for a checklist. It is there until `endForm`. */
export function sendAlone(facts: Partial<FormFacts>): OpenForm {
  const form = createForm({})
  form.describe(facts)
  form.startSending()
  form.leave()
  present.add(form)
  return form
}

const FORM_AROUND: InjectionKey<OpenForm> = Symbol('form')

/** The form that the calling part of it stands in. */
export const useFormAround = (): OpenForm | undefined => inject(FORM_AROUND, undefined)

/** What the calling component's form is doing. Its parts share one record, and each adds its `facts`. */
export function useOpenForm(
  facts: Partial<FormFacts> = {},
  dialog = hasInjectionContext() ? useDialog() : undefined,
): OpenForm {
  const scope = getCurrentScope()
  const form = [...present].find((one) => one.scope === scope) ?? startForm({ scope, dialog })
  form.describe(facts)
  return form
}

function startForm(place: Pick<FormState, 'scope' | 'dialog'>): OpenForm {
  const form = createForm(place)
  present.add(form)
  if (getCurrentInstance()) provide(FORM_AROUND, form)
  if (place.dialog) outlast(place.dialog, form)
  onScopeDispose(() => {
    form.leave()
    if (form.phase !== 'away') endForm(form)
  })
  return form
}

/** A dialog that is left while its form is being sent stays out of sight until that has ended, and can be shown again as it was. */
function outlast(dialog: OpenDialog, form: OpenForm): void {
  watch(
    () => dialogs.stack.includes(dialog),
    (isOnShow) => isOnShow || form.leave(),
    { flush: 'sync' },
  )
  async function reopen(): Promise<void> {
    await appLock.gone()
    form.editOn()
    dialogs.reopen(dialog)
  }
  form.describe({ reopen })
  onScopeDispose(() => form.describe({ reopen: undefined }))
}

/** Those that are out of sight. */
export const leftDialogs = (): OpenDialog[] =>
  [...present].flatMap(({ phase, dialog }) => (phase === 'away' && dialog ? [dialog] : []))

const isIn =
  (...phases: readonly Phase[]) =>
  ({ phase }: FormState): boolean =>
    phases.includes(phase)

/** The server may have it at any moment. */
export const isOnItsWay = isIn('sending', 'away')
/** It has neither been sent nor left yet, and may never be. */
const isPending = isIn('waiting', 'checking', 'drafting')
/** Whoever leaves now is not asked about it. */
export const isLetGo = isIn('away', 'saved', 'aside')
const isSaved = isIn('saved')
/** What is entered now would go nowhere. */
const takesNoInput = isIn('waiting', 'sending', 'drafting', 'saved')

/** What has not reached the server: on its way, or still to be sent. */
const isUnsaved = (form: OpenForm) => isOnItsWay(form) || (!isSaved(form) && form.question?.() !== undefined)
export const unsavedForms = (): OpenForm[] => [...present].filter(isUnsaved)

export const formsToKeep = (): OpenForm[] =>
  [...present].filter((form) => isUnsaved(form) || form.hasWords?.())

/** Whether what stands in this dialog, or in the screen itself, takes no input. */
export const isHeldIn = (dialog: OpenDialog | undefined): boolean =>
  [...present].some((form) => form.dialog === dialog && !form.hasNext && takesNoInput(form))

/** Whether the screen's own form is saved, and about to be left. */
export const isScreenSaved = (): boolean => [...present].some((form) => !form.dialog && isSaved(form))
