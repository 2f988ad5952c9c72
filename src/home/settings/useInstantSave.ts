import { computed, shallowReactive, type Ref } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { sendWatched } from '@/core/errors/lostAnswer'
import { isLackOfNetwork } from '@/core/http/refusals'
import { rootBus } from '@/lib/rootBus'

/**
 * Settings that are saved with every tap. A change shows at once, on top of what the server holds. Changes are
 * sent in order, and one that fails is told and falls away without taking the others with it.
 */
export function useInstantSave<Settings extends object>(saved: Ref<Settings | undefined>) {
  type Edit = (draft: Settings) => void
  const pending = shallowReactive(new Set<Edit>())
  let queue = Promise.resolve()

  function withEdits(base: Settings, edits: Iterable<Edit>): Settings {
    const draft = structuredClone(base)
    for (const edit of edits) edit(draft)
    return draft
  }

  /** `send` is given the saved settings with this one change. */
  function change(edit: Edit, send: (next: Settings) => Promise<unknown>): Promise<void> {
    pending.add(edit)
    queue = queue.then(async () => {
      try {
        if (!saved.value) return
        const next = withEdits(saved.value, [edit])
        await sendWatched(() => send(next), 'action')
        saved.value = next
      } catch (failure) {
        errorHandler.errorMessage(failure)
        if (!isLackOfNetwork(failure)) rootBus.emit('readAnew', 'outdated')
      } finally {
        pending.delete(edit)
      }
    })
    return queue
  }

  return { settings: computed(() => saved.value && withEdits(saved.value, pending)), change }
}
