import { ref, shallowRef } from 'vue'
import { t } from '@/i18n/lang'
import { uuid } from '@/lib/uuid'
import type { IntentRecord } from '@/shell/intents/quivoraIntent'
import type { SentTry } from '@/ui/fields/openForms'
import type { TemplateRecord } from '../../templates/templateRecord'
import { run } from '../../unsent/storedList'
import type { KeptFiles } from '../../uploads/uploadedFiles'

/** What a form says, and what stood in the fields in which the member has entered something. */
export interface InputState {
  fields: object
  /** Of all fields that the form had, also of those without a value. */
  names: string[]
  before: Record<string, string | null>
  /** What the present template has replaced, and what had filled that. */
  replaced?: { name: string; value?: unknown; base?: string }[]
}

/** All that has been entered in a form. */
export interface KeptContents {
  state: InputState
  /** What is entered beside the fields. */
  part?: object
  files?: KeptFiles
}

/**
 * What has become of something entered, as far as the phone knows. `sent`: it may have arrived, and its member counts on it. `gone`: what
 * it was written for is. `sought`: the app still finds out by itself. If it ends before that, the next run asks the member.
 */
type Fate = 'sent' | 'gone' | 'sought'

interface Left {
  ID: string
  /** The run of the app that has it open, or offers it. */
  run: string
  /** What its screen or sheet was headed with. */
  title: string
  /** The words by which the member knows it. By default the first of all that was written. */
  excerpt?: string
  /** What was written, for the member to copy if the form cannot be opened again. */
  words: string
  /** What was last sent of it, unless the server is known to have refused that. */
  tried?: SentTry
  /** None for what has only been entered. */
  fate?: Fate
}

/** What was written in a form that cannot be opened again. */
interface LeftWords extends Left {
  kind: 'words'
}

/** The phone has ended the app while this was taken, and nothing that is open again has waited for it. */
interface LeftPicture extends Left {
  kind: 'picture'
  picture: string
}

/** What a form of an item keeps beside what it says. */
export interface LeftItem {
  /** No preset or template was outstanding. */
  isFilled: boolean
  /** The edited occurrence, also once it has been moved to another day. */
  eventID?: number
  /** Its draft, as last saved. */
  draft?: TemplateRecord
  /** Others had changed the edited item before that draft was opened. */
  draftMergeConflict: boolean
  /** The applied one. */
  template: TemplateRecord | null
  /** The chosen template, if it was still loading. */
  awaited?: TemplateRecord | number
}

/**
 * A screen's form, which can be opened again as it was. Mere files, and what is written in a thread, belong to something on the
 * screen that takes them up itself. A form with a password keeps none of its contents, and ends with the app.
 */
export interface LeftForm extends Left, Partial<LeftItem>, Partial<KeptContents> {
  kind: 'form' | 'files' | 'thread'
  /** Of its screen, or of its thread. */
  address: string
  /** The address that the member had come from. */
  before: string | null
  /** Who has asked for the item. */
  intent?: Pick<IntentRecord, 'type' | 'infos'>
  /** While the app runs: the very objects that the form writes to, and what they say by now. */
  live?: () => { parts: object; keep: () => Partial<KeptContents> }
}

export type LeftInput = LeftForm | LeftWords | LeftPicture

/** Forms that were left unsaved, and that the member has neither taken up nor let go. */
export const leftForms = shallowRef<readonly LeftInput[]>([])

const newLeft = (title: string, words: string): Left => ({ ID: uuid.generate(), run, title, words })

export function offer(left: LeftInput): void {
  leftForms.value = [...leftForms.value, left]
}

export function forgetLeft(ID: string): void {
  leftForms.value = leftForms.value.filter((left) => left.ID !== ID)
}

/** The ID of the left form that the member has asked for. */
export const wantedID = ref<string>()

/** Whether every screen offers it. What has only been typed in a thread waits there. */
export const isOffered = ({ kind, ID, fate }: LeftInput): boolean =>
  fate ? fate !== 'sought' : kind !== 'thread' || ID === wantedID.value

/** What was written in the thread of that address: what the member has asked for, or has sent, comes first. */
export function waitingAt(address: string): LeftForm | undefined {
  const waiting = leftForms.value.filter(
    (left): left is LeftForm => left.kind === 'thread' && left.address === address,
  )
  return waiting.find(({ ID }) => ID === wantedID.value) ?? waiting.find(isOffered) ?? waiting.at(-1)
}

/** For what cannot be opened again: its words can still be read and copied. */
export function offerWords(title: string, words: string, fate?: 'gone'): void {
  offer({ kind: 'words', ...newLeft(title, words), fate })
}

/** For what the server has taken, as far as the phone knows. Call what it returns once that is certain. */
export function askNextTime(title: string, words: string): () => void {
  const left: LeftWords = { kind: 'words', ...newLeft(title, words), tried: {}, fate: 'sought' }
  offer(left)
  return () => forgetLeft(left.ID)
}

/** Leaves nothing but the words of a left form. Its ID stays with the open form that was to take it up. */
export function keepWords({ ID, title, words }: LeftForm, fate?: 'gone'): void {
  forgetLeft(ID)
  offerWords(title, words, fate)
}

/** For a thread that takes nothing any more. What waits there can still be copied. */
export function keepWordsAt(address: string): void {
  for (let left = waitingAt(address); left; left = waitingAt(address)) keepWords(left)
}

/** The same for one that has gone. If it comes back, as a room that is given back, it takes up what waits there. */
export function offerFromGone(address: string): void {
  leftForms.value = leftForms.value.map((left) =>
    left.kind === 'thread' && left.address === address ? { ...left, fate: 'gone' } : left,
  )
}

let bring: (late: LeftPicture) => void
/** Comes once in a run, if at all. A picture of an earlier run was taken for something else. */
const latePicture = new Promise<LeftPicture>((resolve) => (bring = resolve))

export function offerPicture(picture: string): void {
  const late: LeftPicture = { kind: 'picture', ...newLeft(t('Photo', 'mobileApp'), ''), picture }
  offer(late)
  bring(late)
}

/** Calls `use` with the late picture, which may come only after the form that awaits it is open again. */
export function takeLatePicture(use: (picture: string) => void): void {
  void latePicture.then((late) => {
    if (!leftForms.value.includes(late)) return
    forgetLeft(late.ID)
    use(late.picture)
  })
}
