import { watch } from 'vue'
import { leftForms, offerPicture } from '@/common/form/leftForms'
import type { unsentPlaces } from '@/core/session/askToLogOut'
import { getSettings } from '@/core/session/auth'
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { rootBus } from '@/lib/rootBus'
import { camera } from '@/platform/files/camera'
import { openForms } from '@/ui/fields/openForms'

/** By the place in the store in which their entries wait. */
const starts: Record<(typeof unsentPlaces)[number] | 'sentDrafts' | 'following', () => Promise<unknown>> = {
  messageQueue: async () => (await import('@/chat/conversation/queue/messageQueue')).messageQueue.start(),
  checklistAnswers: async () => (await import('@/tasks/checklist/engine/answerQueue')).answerQueue.start(),
  openForms: async () => (await import('@/common/form/keptForms')).startKeptForms(),
  sentDrafts: async () => (await import('@/common/templates/drafts/sentDrafts')).sentDrafts.removeOver(),
  following: async () => (await import('@/common/unsent/whenSaved')).whenSaved.start(),
}

async function startLeft(): Promise<void> {
  const store = localStorageCache(String(userCore.get().ID))
  for (const [key, start] of Object.entries(starts)) {
    const left = await store.getItem(key)
    if (left && left !== '[]') void start()
  }
}

/** What an earlier run of the app could not send goes out after the login, whether or not its screen is opened. */
export function startUnsent(): void {
  /** Whose it was when it ended. */
  const formerSession = getSettings()
  rootBus.once('loginComplete', () => {
    void startLeft()
    watch(
      () => openForms.size > 0 || leftForms.value.length > 0,
      () => void starts.openForms(),
      { once: true },
    )
    // Whoever logs in instead of the member who took it must not get it.
    void formerSession.then((former) => {
      if (former?.user?.ID === userCore.get().ID) camera.onLatePicture(offerPicture)
    })
  })
}
