import { onScopeDispose, watch, type Ref } from 'vue'
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { debounce } from '@/lib/debounce'
import { detached } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { holdPage } from '@/shell/form/holdPage'
import type { KeptFiles } from './uploadedFiles'
import type { UploadApi } from './uploads'

/** The uploads of forms that the member has left, by the draft's place in the store. `end` stops noting their progress. */
const held = new Map<string, { uploadApi: UploadApi; end: () => void }>()

/** Files that would be gone with the page. */
const hasPageFiles = (uploadApi: UploadApi): boolean =>
  uploadApi.unfinished().some(({ file }) => typeof file !== 'string')

const contextKeyOf = (key: string) => `${key}_context`

/**
 * A text that has not been sent, with its files, kept on the device for the member who wrote it.
 *
 * The store has room for texts and addresses only. Of the files that the server does not have yet it thus keeps those that
 * lie on the phone, as photos do. What the web view itself holds lasts for as long as the app runs.
 */
export function deviceDraft<Context extends object = object>(key: string) {
  const userID = String(userCore.get().ID)
  const store = localStorageCache(userID)
  const contextKey = contextKeyOf(key)
  const place = `${userID} ${key}`

  function storeFiles(uploadApi: UploadApi, context?: Context): void {
    void store.setItem(contextKey, { ...context, ...uploadApi.toKeep() }, { protect: true })
  }

  function takeUploads(): UploadApi | undefined {
    const { uploadApi, end } = held.get(place) ?? {}
    end?.()
    held.delete(place)
    return uploadApi
  }

  return {
    async read(): Promise<(Partial<Context> & KeptFiles & { text: string }) | undefined> {
      const text = await store.getItem(key)
      if (typeof text !== 'string') return undefined
      return Object.assign({ text }, await store.getItem<Partial<Context> & KeptFiles>(contextKey))
    },

    write(text: string, uploadApi: UploadApi, context?: Context): void {
      void store.setItem(key, text, { protect: true })
      storeFiles(uploadApi, context)
    },

    /** For a form that goes: its transfers go on, and the next form takes them over. */
    holdUploads(uploadApi: UploadApi, context?: Context): void {
      takeUploads()
      const letPageGo = holdPage(() => hasPageFiles(uploadApi))
      detached(() => {
        const stopNoting = uploadApi.on('uploadDone', () => storeFiles(uploadApi, context))
        const end = () => [stopNoting, letPageGo].forEach((stop) => stop())
        held.set(place, { uploadApi, end })
      })
    },

    /** The files of a form that goes on with it. `fresh` takes them up, unless they are still held. */
    takeFiles(kept: KeptFiles, fresh: UploadApi): UploadApi {
      const uploadApi = takeUploads()
      if (!uploadApi) fresh.restore(kept)
      return uploadApi ?? fresh
    },

    /** For a subject that has another name now. */
    async moveTo(next: string): Promise<void> {
      for (const [from, to] of [
        [key, next],
        [contextKey, contextKeyOf(next)],
      ] as const) {
        const value = await store.getItem(from)
        store.removeItem(from)
        if (value !== null) void store.setItem(to, value, { protect: true })
      }
      const uploadApi = takeUploads()
      if (uploadApi) deviceDraft(next).holdUploads(uploadApi)
    },

    remove(): void {
      store.removeItem(key)
      store.removeItem(contextKey)
      takeUploads()?.cancelAll()
    },
  }
}

export type DeviceDraft<Context extends object> = ReturnType<typeof deviceDraft<Context>>

/** What stands in a field that waits for its author. */
export interface WaitingText<Context extends object> {
  text: Ref<string>
  uploadApi: Ref<UploadApi>
  hasUnsent: Readonly<Ref<boolean>>
  /** What it belongs to. */
  context: () => Context
  /** Has it belong to that again. */
  resume: (kept: Partial<Context>) => unknown
}

const PAUSE_MS = 300

/**
 * Keeps what is being written in the calling screen's field, until it is sent. `isElsewhere` tells that something else does so by
 * now. Gives the function by which an empty field goes on with what was kept.
 */
export function useDeviceDraft<Context extends object>(
  draft: () => DeviceDraft<Context>,
  { text, uploadApi, hasUnsent, context, resume }: WaitingText<Context>,
  isElsewhere = () => false,
): () => Promise<void> {
  function keep(): void {
    if (isElsewhere() || userCore.isCleared()) return
    if (hasUnsent.value) draft().write(text.value, uploadApi.value, context())
    else draft().remove()
  }

  function entered() {
    const { uploaded, unfinished } = uploadApi.value
    return [text.value, hasUnsent.value, context(), uploaded, unfinished().length]
  }
  watch(entered, debounce(keep, PAUSE_MS))

  // A phone ends an app in the background without notice, for instance while the camera is open.
  const listening = new AbortController()
  const { signal } = listening
  window.addEventListener('pagehide', keep, { signal })
  document.addEventListener('visibilitychange', keep, { signal })
  // Also when the server has ended the session: it waits for its author's next login.
  rootBus.on('logoutProcess', keep)
  onScopeDispose(() => {
    listening.abort()
    keep()
    if (!isElsewhere() && hasUnsent.value) draft().holdUploads(uploadApi.value, context())
  })
  onScopeDispose(holdPage(() => !isElsewhere() && hasPageFiles(uploadApi.value)))

  return async () => {
    const kept = await draft().read()
    if (!kept || hasUnsent.value) return
    resume(kept)
    text.value = kept.text
    uploadApi.value = draft().takeFiles(kept, uploadApi.value)
  }
}
