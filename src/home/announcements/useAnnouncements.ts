import { computed, ref, watch } from 'vue'
import type { AnnouncementRecord } from '@/common/announcements/announcementRecord'
import { announcementsApi } from '@/common/announcements/announcementsApi'
import { useLoadOnce } from '@/core/http/useLoad'
import { user } from '@/core/session/user'
import { currentMinute } from '@/lib/dates/currentTime'
import { toNumber } from '@/lib/wire'

/** No longer does the stream wait for them. Without an answer it shows alone. */
const LONGEST_WAIT_MS = 2000

const isRunning = ({ expiration, expirationTime }: AnnouncementRecord) =>
  expiration !== 'time' || !expirationTime || toNumber(expirationTime) * 1000 > currentMinute().getTime()

interface Stream {
  isLoaded: boolean
  loading: 'reload' | 'more' | null
}

/**
 * The announcements above the home screen's stream. Those that the phone has kept are there before the stream, so that they
 * do not push it down. The server's follow as soon as they have come, mostly with the stream's new entries.
 */
export function useAnnouncements(isOffered: () => boolean, stream: Stream) {
  const { data, failure, reload } = useLoadOnce(
    () => (isOffered() ? announcementsApi.list(user.get().ID) : Promise.resolve([])),
    isOffered,
  )
  const isSettled = ref(false)
  const settle = () => (isSettled.value = true)
  watch([data, failure], settle, { flush: 'sync' })
  setTimeout(settle, LONGEST_WAIT_MS)

  // Beside the stream. The first time they have been asked for already, and after a failure they are by themselves.
  watch(
    () => stream.loading,
    (loading) => {
      if (loading === 'reload' && stream.isLoaded && failure.value === undefined) void reload()
    },
    { flush: 'sync' },
  )

  return { announcements: computed(() => (data.value ?? []).filter(isRunning)), isSettled }
}
