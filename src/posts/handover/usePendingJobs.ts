import { onWatcherCleanup, watch } from 'vue'
import { ajax } from '@/core/http/ajax'
import type { PostRecord } from '../post/postRecord'

const PENDING = 'pending'

/** Whether the partner has finished, successfully or not. A failed request leaves it open. */
async function runJob(jobID: number): Promise<boolean> {
  try {
    const { status } = await ajax<{ status?: string }>('api/runJob').post({ jobID })
    return Boolean(status) && status !== PENDING
  } catch (failure) {
    console.warn('The job could not be run', failure)
    return false
  }
}

/** Runs what a partner's actions have started. The handover is read anew once all of it is done. */
export function usePendingJobs(handover: () => PostRecord, reload: () => Promise<void>): void {
  watch(
    handover,
    async ({ actionResults }) => {
      const turn = new AbortController()
      onWatcherCleanup(() => turn.abort())
      const pending = actionResults.filter(({ job }) => job.status === PENDING)
      const outcomes = await Promise.all(pending.map(({ job }) => runJob(job.ID)))
      if (!turn.signal.aborted && outcomes.length && outcomes.every(Boolean)) await reload()
    },
    { immediate: true },
  )
}
