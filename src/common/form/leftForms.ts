import { shallowRef } from 'vue'
import type { DeviceFile } from '@/platform/files/camera'
import type { IntentRecord } from '@/shell/intents/quivoraIntent'
import type { TemplateRecord } from '../templates/templateRecord'
import type { KeptFiles } from '../uploads/uploadedFiles'

/** What it takes to fill a form again. */
export interface KeptInput {
  /** The fields that the member has changed. */
  fields: object
  /** What is entered beside them. */
  part?: object
  files?: KeptFiles
  /** It continues this one. */
  draft?: TemplateRecord
  isInDoubt: boolean
}

export interface KeptForm extends Partial<KeptInput> {
  ID: string
  /** The run of the app that has it open, or offers it. */
  run: string
  /** What its screen or sheet was headed with. */
  title: string
  /** What was written, for the member to know it by, and to copy if the form cannot be opened again. */
  words: string
  address: string
  /** The app has ended while it was open. */
  isOpen?: boolean
  /** Who has asked for the item. */
  intent?: Pick<IntentRecord, 'type' | 'infos'>
  /** Once it is open again. */
  attach?: (picture: DeviceFile) => void
}

/** What an earlier run of the app has ended with, and the member has neither taken up nor let go. */
export const leftForms = shallowRef<readonly KeptForm[]>([])

export function forgetLeft(ID: string): void {
  leftForms.value = leftForms.value.filter((left) => left.ID !== ID)
}
