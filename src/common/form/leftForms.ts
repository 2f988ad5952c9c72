import { shallowRef } from 'vue'
import { t } from '@/i18n/lang'
import { uuid } from '@/lib/uuid'
import type { IntentRecord } from '@/shell/intents/quivoraIntent'
import type { TemplateRecord } from '../templates/templateRecord'
import { run } from '../unsent/storedList'
import type { KeptFiles } from '../uploads/uploadedFiles'

/** What a form says, and what stood in the fields in which the member has entered something. */
export interface InputState {
  fields: object
  before: Record<string, string | null>
  /** An earlier version of the app has kept only the fields that the member had changed. */
  isPart?: true
}

export interface KeptForm {
  ID: string
  /** The run of the app that has it open, or offers it. */
  run: string
  /** What its screen or sheet was headed with. */
  title: string
  /** What was written, for the member to know it by, and to copy if the form cannot be opened again. */
  words: string
  address?: string
  /** Whoever is done with the form has come from there. */
  before?: string | null
  /** Who has asked for the item. */
  intent?: Pick<IntentRecord, 'type' | 'infos'>
  /** What it takes to fill it again. */
  state?: InputState
  /** Nothing had to fill it any more. */
  isFilled?: boolean
  /** Which occurrence it edits, also once that has been moved to another day. */
  eventID?: number
  /** What is entered beside them. */
  part?: object
  files?: KeptFiles
  /** It continues this one. */
  draft?: TemplateRecord
  /** It was made from this one. */
  template?: TemplateRecord | null
  /** The member has chosen this one, and it was still on its way. */
  awaited?: TemplateRecord | number
  /** It may have been saved. */
  isInDoubt?: boolean
  /** The very objects that the form writes to, for as long as the app runs. */
  live?: () => object
  /** What it was written for is gone. */
  isGone?: true
  /** The phone has ended the app while this was taken, and nothing that is open again has waited for it. */
  picture?: string
}

/** What has been left without being saved, and the member has neither taken up nor let go. */
export const leftForms = shallowRef<readonly KeptForm[]>([])

/** Of what cannot be opened again, the words can still be read and copied. The form that was to take it in goes on under its ID. */
export function keepWords({ ID, run, title, words }: KeptForm, isGone?: true): void {
  const kept = { ID: uuid.generate(), run, title, words, isGone }
  leftForms.value = leftForms.value.map((left) => (left.ID === ID ? kept : left))
}

/** Offers what was written for something that is gone, so that it can be copied. */
export function offerWords(title: string, words: string): void {
  leftForms.value = [...leftForms.value, { ID: uuid.generate(), run, title, words, isGone: true }]
}

/** The picture that has come in this run. One of an earlier run was taken for something else. */
let latePictureID: string | undefined
/** What has waited for it is open again already. */
let taker: ((picture: string) => void) | undefined

export function offerPicture(picture: string): void {
  if (taker) {
    taker(picture)
    return
  }
  const left = { ID: uuid.generate(), run, title: t('Photo', 'mobileApp'), words: '', picture }
  latePictureID = left.ID
  leftForms.value = [...leftForms.value, left]
}

/** For what has waited for the picture, which may come only after that is open again. */
export function takePicture(use: (picture: string) => void): void {
  const left = leftForms.value.find(({ ID }) => ID === latePictureID)
  if (!left) return void (taker = use)
  forgetLeft(left.ID)
  use(left.picture ?? '')
}

export function forgetLeft(ID: string): void {
  leftForms.value = leftForms.value.filter((left) => left.ID !== ID)
}
