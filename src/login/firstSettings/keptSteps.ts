import { watchEffect } from 'vue'
import type { KeptFiles } from '@/common/uploads/uploadedFiles'
import { localStorageCache } from '@/core/store/localStorageCache'
import type { ImportantSettings } from '../followUpApi'
import type { Inputs } from './inputs'
import type { Step } from './steps'

/** How far the member has come, for after the phone has ended the app. Without the PIN and the passwords. */
export interface KeptSteps {
  step: Step | undefined
  inputs: Omit<Inputs, 'pin' | 'password'>
  picture: KeptFiles
}

const KEY = 'firstSettings'

const storeOf = ({ userID }: ImportantSettings) => localStorageCache(String(userID))

export const readSteps = (settings: ImportantSettings): Promise<KeptSteps | null> =>
  storeOf(settings).getItem<KeptSteps>(KEY)

/** Keeps what `present` gives, whenever that changes. Gives the function that forgets it. */
export function keepSteps(settings: ImportantSettings, present: () => KeptSteps): () => void {
  const store = storeOf(settings)
  const stop = watchEffect(() => void store.setItem(KEY, present()))
  return () => {
    stop()
    store.removeItem(KEY)
  }
}
