import { watch } from 'vue'
import { leftForms } from '@/common/form/kept/leftForms'
import { latePicture } from '@/common/uploads/latePicture'
import type { unsentPlaces } from '@/core/session/askToLogOut'
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { rootBus } from '@/lib/rootBus'
import { openForms } from '@/ui/fields/openForms'

/** By the place in the store in which their entries wait. */
const starts: Record<(typeof unsentPlaces)[number] | 'sentDrafts' | 'following', () => Promise<unknown>> = {
  messageQueue: async () => (await import('@/chat/conversation/queue/messageQueue')).messageQueue.start(),
  checklistAnswers: async () => (await import('@/tasks/checklist/engine/answerQueue')).answerQueue.start(),
  keptForms: async () => (await import('@/common/form/kept/keptForms')).startKeptForms(),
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
  latePicture.start()
  rootBus.once('loginComplete', () => {
    void startLeft()
    watch(
      () => openForms.size > 0 || leftForms.value.length > 0,
      () => void starts.keptForms(),
      { once: true },
    )
    void latePicture.receive()
  })
}
