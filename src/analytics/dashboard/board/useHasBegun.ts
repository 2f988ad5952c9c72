import { ref, watch, type Ref } from 'vue'
import { turnsApart } from '@/lib/dom/turns'
import { onceInView } from '@/ui/lazy/onceInView'

/** When the modules out of sight follow those that the member sees first. */
const REST_MS = 1000

/** What a module has to itself for asking the server and drawing, before the next one begins. */
const HEAD_START_MS = 80

const turnToBegin = turnsApart(HEAD_START_MS)

/** Whether a module's turn has come. Until then it asks for nothing, and keeps its place. */
export function useHasBegun(element: Readonly<Ref<HTMLElement | null>>): Readonly<Ref<boolean>> {
  const hasBegun = ref(false)
  watch(element, (present, _before, onCleanup) => {
    if (!present) return
    const stop = () => {
      clearTimeout(rest)
      stopWatching()
    }
    const begin = async () => {
      stop()
      await turnToBegin()
      hasBegun.value = true
    }
    const rest = setTimeout(() => void begin(), REST_MS)
    const stopWatching = onceInView(present, () => void begin())
    onCleanup(stop)
  })
  return hasBegun
}
