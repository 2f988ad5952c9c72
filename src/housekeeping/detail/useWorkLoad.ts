import { onScopeDispose, shallowRef, watch } from 'vue'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { RefusedError } from '@/core/http/answers'
import { meansNotFound } from '@/core/http/meansNotFound'
import { HttpFailure } from '@/core/http/request'
import { rights } from '@/core/rights/rights'
import { rootBus } from '@/lib/rootBus'
import { within } from '@/lib/within'
import { disableNotifications } from '@/shell/items/itemRead'
import { tellSetupFailure } from '../binding/tellSetupFailure'
import { detailApi, type WorkDetails } from './detailApi'
import type { DetailVariant } from './variants'

/** The status and the answer only: the request carries the session's headers. */
function describe(failure: unknown): string {
  if (failure instanceof HttpFailure) return JSON.stringify({ status: failure.status, data: failure.data })
  return failure instanceof RefusedError ? JSON.stringify(failure.data) : String(failure)
}

/** The work shows without its zub's own words and settings, which follow, when these take longer. */
const LONGEST_SETUP_MS = 4000

/** Reads a work, one request at a time. What is on show stays when the network fails. */
export function useWorkLoad(workID: number | null, variant: DetailVariant) {
  const details = shallowRef<WorkDetails>()
  const problem = shallowRef<'notFound' | 'failed'>()
  const isLoading = shallowRef(false)
  let isLeft = false
  const settled = (setup: Promise<unknown>) =>
    within(
      LONGEST_SETUP_MS,
      setup.catch((failure: unknown) => isLeft || tellSetupFailure(variant.type, failure)),
    )
  qvFinishSetup.setBasicSettingsType(variant.type)
  const prepared = Promise.all([settled(qvFinishSetup.initSelf()), rights.promise])
  const formerZub = qvFinishSetup.selectedZub
  let running: Promise<void> | undefined
  let isWanted = false

  /** Labels, wording and the rule for starting are those of the work's zub, whichever one the list has selected. */
  async function selectZub(zubID: number | false): Promise<void> {
    if (zubID && zubID !== qvFinishSetup.selectedZub) await settled(qvFinishSetup.setZub(zubID))
  }

  async function load(ID: number): Promise<void> {
    try {
      const [answer] = await Promise.all([detailApi.details(ID), prepared])
      if (isLeft) return
      await selectZub(answer.work.zubID)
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
  onScopeDispose(() => {
    isLeft = true
    void selectZub(formerZub)
  })
  void reload()

  return { details, problem, isLoading, reload }
}
