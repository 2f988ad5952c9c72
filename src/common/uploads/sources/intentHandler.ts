import { toValue, watch, type MaybeRefOrGetter } from 'vue'
import { loginProcess } from '@/core/session/loginProcess'
import { appLock } from '@/lib/appLock'
import { shareIntents, type SharedFile } from '@/platform/files/shareIntents'
import { onInit } from '@/platform/onInit'
import type { UploadApi } from '../uploads'

interface Callbacks {
  /** No form is open. The files stay pending for the next one. */
  onUnhandledIntent(): void
  onNoFilesIntent(): void
}

/** The open forms that take files. The last one gets them: a dialog's form covers that of the screen beneath it. */
const targets: UploadApi[] = []
let pending: SharedFile[] | undefined
/** How many of the `pending` files, from the first on, the member has decided to keep. */
let keptCount = 0
/** The open question about the pending files. */
let question: Promise<unknown> | undefined

function forgetFrom(position: number): void {
  pending = position ? pending?.slice(0, position) : undefined
  keptCount = position
}

function deliver(): void {
  const target = targets.at(-1)
  if (!target || !pending) return
  for (const { uri, fileName } of pending) target.attach(uri, { fileName })
  forgetFrom(0)
}

/** Returns whether an open form has taken the files. */
function add(shared: readonly SharedFile[]): boolean {
  pending = [...(pending ?? []), ...shared]
  deliver()
  return !pending
}

/** Keeps the files that another app has shared until a form is there to take them. */
export const intentHandler = {
  init(callbacks: Callbacks): void {
    function receive(shared: SharedFile[]) {
      if (!shared.length) {
        callbacks.onNoFilesIntent()
        return
      }
      if (!add(shared) && !question) callbacks.onUnhandledIntent()
    }
    // Sharing a file may be what starts the app, and must not get round its lock.
    const receiveOnceIn = (shared: SharedFile[]) =>
      void loginProcess().then(() => appLock.afterwards(() => receive(shared)))
    onInit.ready(() => shareIntents.listen(receiveOnceIn))
  },

  add,

  bindUploadApi(uploadApi: UploadApi): void {
    targets.push(uploadApi)
    deliver()
  },

  unbindUploadApi(uploadApi: UploadApi): void {
    if (targets.includes(uploadApi)) targets.splice(targets.lastIndexOf(uploadApi), 1)
  },

  /** Asks the member about the pending files. One question is open at a time. */
  ask<Answer>(open: () => Promise<Answer>): Promise<Answer> {
    const asked = open().finally(() => (question = undefined))
    question = asked
    return asked
  },

  isAsking: (): boolean => question !== undefined,

  getLastIntent: (): readonly SharedFile[] | undefined => pending,

  /** The member will take the pending files to a form of their choice. */
  keep(): void {
    keptCount = pending?.length ?? 0
  },

  /** Forgets the pending files, but for those that the member has decided to keep. */
  clearLatest: (): void => forgetFrom(keptCount),

  clearIntent: (): void => forgetFrom(0),
}

/** Makes a form the receiver of shared files for as long as it lives. */
export function useSharedFiles(uploadApi: MaybeRefOrGetter<UploadApi | null | undefined>): void {
  watch(
    () => toValue(uploadApi),
    (target, _previous, onCleanup) => {
      if (!target) return
      intentHandler.bindUploadApi(target)
      onCleanup(() => intentHandler.unbindUploadApi(target))
    },
    { immediate: true },
  )
}
