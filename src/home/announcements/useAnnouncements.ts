import { computed, shallowRef, watch } from 'vue'
import type { AnnouncementRecord } from '@/common/announcements/announcementRecord'
import { announcementsApi } from '@/common/announcements/announcementsApi'
import { useLoad } from '@/core/http/useLoad'
import { user } from '@/core/session/user'

/** No longer does the stream wait for them. Without an answer it shows alone. */
const LONGEST_WAIT_MS = 2000

interface Stream {
  isLoaded: boolean
  loading: 'reload' | 'more' | null
  reloads: number
}

/**
 * The announcements above the home screen's stream. They are settled before the stream shows, mostly from the store, and
 * change only when it is read anew: what came later would push it down.
 */
export function useAnnouncements(isOffered: () => boolean, stream: Stream) {
  const { data, failure, reload } = useLoad(
    () => (isOffered() ? announcementsApi.list(user.get().ID) : Promise.resolve([])),
    isOffered,
  )
  const shown = shallowRef<readonly AnnouncementRecord[]>()
  const settle = () => (shown.value = data.value ?? shown.value ?? [])

  watch([data, failure], () => shown.value ?? settle(), { flush: 'sync' })
  setTimeout(() => shown.value ?? settle(), LONGEST_WAIT_MS)

  // Beside the stream, so that both are there at once. The first time they have been asked for already.
  watch(
    () => stream.loading,
    (loading) => {
      if (loading === 'reload' && stream.isLoaded) void reload()
    },
    { flush: 'sync' },
  )
  watch(() => stream.reloads, settle)

  return {
    announcements: computed(() => shown.value ?? []),
    isSettled: computed(() => shown.value !== undefined),
  }
}
