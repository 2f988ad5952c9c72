import { computed, shallowRef } from 'vue'
import { savedFiltersOf } from '@/core/settings/savedFiltersOf'
import { user } from '@/core/session/user'
import { localStorageCache } from '@/core/store/localStorageCache'
import { isRecord, parseId, toNumber } from '@/lib/wire'
import { calendars } from './calendars'

const KEY = 'hiddenCalendars'

/** The calendars that a saved view leaves out. One that names none shows them all. */
export function hiddenBy(settings: unknown): number[] {
  const selected = isRecord(settings) ? settings.selectedCalendars : undefined
  if (!Array.isArray(selected)) return []
  const IDs = selected.map(toNumber)
  return calendars.getArray().flatMap(({ ID }) => (IDs.includes(ID) ? [] : ID))
}

/** The calendars that the member has switched off on this device; until they do, those of their default view. */
export function useHiddenCalendars() {
  const store = localStorageCache(String(user.get().ID))
  const stored = shallowRef<readonly number[] | null>()
  void store.getItem(KEY).then((list) => {
    if (stored.value === undefined)
      stored.value = Array.isArray(list) ? list.flatMap((ID) => parseId(ID) ?? []) : null
  })

  const hiddenCalendars = computed((): readonly number[] => {
    if (stored.value !== null) return stored.value ?? []
    const view = savedFiltersOf('calendar').find(({ isDefault }) => isDefault)
    return view ? hiddenBy(view.settings) : []
  })

  function hide(IDs: readonly number[]): void {
    stored.value = IDs
    void store.setItem(KEY, IDs, { protect: true })
  }

  return { hiddenCalendars, hide }
}
