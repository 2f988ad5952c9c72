import { onScopeDispose, readonly, ref, type Ref } from 'vue'

/** Whether the web view believes it has a connection. Good enough to choose a message, not to hold back a request. */
export function useOnline(): Readonly<Ref<boolean>> {
  const online = ref(navigator.onLine)
  for (const name of ['online', 'offline']) {
    const update = () => (online.value = name === 'online')
    window.addEventListener(name, update)
    onScopeDispose(() => window.removeEventListener(name, update))
  }
  return readonly(online)
}
