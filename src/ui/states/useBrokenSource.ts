import { onScopeDispose, ref, type Ref } from 'vue'

/** The address whose picture could not be loaded, until the connection is back. Then the picture is tried again. */
export function useBrokenSource(): {
  broken: Readonly<Ref<string | undefined>>
  isBroken: (source?: string) => void
} {
  const broken = ref<string>()
  const tryAgain = () => (broken.value = undefined)
  onScopeDispose(() => window.removeEventListener('online', tryAgain))
  return {
    broken,
    isBroken(source) {
      broken.value = source
      window.addEventListener('online', tryAgain, { once: true })
    },
  }
}
