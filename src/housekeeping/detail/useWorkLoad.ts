import { onScopeDispose, shallowRef, watch } from 'vue'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { RefusedError } from '@/core/http/answers'
import { meansNotFound } from '@/core/http/meansNotFound'
import { HttpFailure } from '@/core/http/request'
import { rights } from '@/core/rights/rights'
import { rootBus } from '@/lib/rootBus'
import { disableNotifications } from '@/shell/items/itemRead'
import { getDefaultZub } from '../binding/access'
import { tellSetupFailure } from '../binding/tellSetupFailure'
import type { WorkGroupRecord } from '../works/workRecords'
import { detailApi, type WorkDetails } from './detailApi'
import type { DetailVariant } from './variants'

/** The status and the answer only: the request carries the session's headers. */
function describe(failure: unknown): string {
  if (failure instanceof HttpFailure) return JSON.stringify({ status: failure.status, data: failure.data })
  return failure instanceof RefusedError ? JSON.stringify(failure.data) : String(failure)
}

/** Reads a work, one request at a time. What is on show stays when the network fails. */
export function useWorkLoad(workID: number | null, variant: DetailVariant) {
  const details = shallowRef<WorkDetails>()
  const problem = shallowRef<'notFound' | 'failed'>()
  const isLoading = shallowRef(false)
  let isLeft = false
  // Most work is in the member's own zub, whose set-up can be read beside it.
  void qvFinishSetup.ready({ zubID: getDefaultZub(variant.type) ?? 0, basicSettingsType: variant.type })
  let prepared: Promise<unknown> | undefined
  let running: Promise<void> | undefined
  let isWanted = false

  /** The work shows without its zub's own words and settings, which follow, when these take long. */
  function prepare(work: WorkGroupRecord): Promise<void> {
    if (work.zubID)
      qvFinishSetup.read(work).catch((failure: unknown) => isLeft || tellSetupFailure(variant.type, failure))
    return qvFinishSetup.ready(work)
  }

  async function load(ID: number): Promise<void> {
    try {
      const [answer] = await Promise.all([detailApi.details(ID, variant.type), rights.promise])
      if (isLeft) return
      await (prepared ??= prepare(answer.work))
      details.value = answer
      rootBus.emit('itemUpdated', answer.work)
      problem.value = undefined
      disableNotifications(variant.itemType, ID)
    } catch (failure) {
      console.error(`Work not found! ____ ${describe(failure)}`)
      problem.value = meansNotFound(failure) ? 'notFound' : 'failed'
      if (problem.value === 'notFound') details.value = undefined
    }
  }

  async function loadWhileWanted(ID: number): Promise<void> {
    isLoading.value = true
    while (isWanted && !isLeft) {
      isWanted = false
      await load(ID)
    }
    isLoading.value = false
    running = undefined
  }

  /** Settles when a read that began after the call has ended. Never rejects. */
  async function reload(): Promise<void> {
    isWanted = true
    if (workID === null) problem.value = 'notFound'
    else await (running ??= loadWhileWanted(workID))
  }

  // The work comes with what the member may do to it.
  watch(
    () => rights.table,
    (_, before) => before && void reload(),
  )
  onScopeDispose(() => (isLeft = true))
  void reload()

  return { details, problem, isLoading, reload }
}
