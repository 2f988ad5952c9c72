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
  /** A failed change may have arrived all the same. */
  let mayDiffer = false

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
        mayDiffer ||= !isLackOfNetwork(failure)
      } finally {
        pending.delete(edit)
        // The next change would replace what was read before it.
        if (mayDiffer && !pending.size) {
          mayDiffer = false
          rootBus.emit('readAnew', 'outdated')
        }
      }
    })
    return queue
  }

  return { settings: computed(() => saved.value && withEdits(saved.value, pending)), change }
}
