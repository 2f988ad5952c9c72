import { ref, type Ref } from 'vue'

/** The address whose picture could not be loaded, until the connection is back. Then the picture is tried again. */
export function useBrokenSource(): {
  broken: Readonly<Ref<string | undefined>>
  isBroken: (source?: string) => void
} {
  const broken = ref<string>()
  return {
    broken,
    isBroken(source) {
      broken.value = source
      window.addEventListener('online', () => (broken.value = undefined), { once: true })
    },
  }
}
