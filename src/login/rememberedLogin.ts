import { shallowRef, type Ref } from 'vue'
import { localStorageCache } from '@/core/store/localStorageCache'
import type { ZubGlobalsRecord } from '@/core/zubs/records'

/** What the login screens keep from one app run to the next. */
export const loginStore = localStorageCache('login')

/** The zub of the last login on this device. */
export function useLastZub(): Ref<ZubGlobalsRecord | null> {
  const zub = shallowRef<ZubGlobalsRecord | null>(null)
  void loginStore.getItem<ZubGlobalsRecord>('zub').then((stored) => (zub.value = stored))
  return zub
}

/** A name field that starts with `given`, else with the name of the last login. */
export function useLastName(given = '') {
  const username = shallowRef(given)
  void loginStore.getItem<string>('name').then((stored) => (username.value ||= stored ?? ''))

  function clearName() {
    username.value = ''
    loginStore.removeItem('name')
  }
  return { username, clearName }
}
