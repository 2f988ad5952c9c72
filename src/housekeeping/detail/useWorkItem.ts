import { onScopeDispose, watch } from 'vue'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { getWorkDetailUrl } from '@/common/housekeeping/variant'
import { useItemDetail } from '@/common/item/useItemDetail'
import { RefusedError } from '@/core/http/answers'
import { HttpFailure } from '@/core/http/request'
import { rights } from '@/core/rights/rights'
import { disableNotifications } from '@/shell/items/itemRead'
import type { ItemRef } from '@/shell/items/itemRef'
import { getItemURL } from '@/shell/items/itemUrl'
import { getDefaultZub } from '../binding/access'
import { tellSetupFailure } from '../binding/tellSetupFailure'
import { hasNewLabel } from '../works/workFacts'
import type { WorkGroupRecord } from '../works/workRecords'
import { detailApi, type WorkDetails } from './detailApi'
import type { DetailVariant } from './variants'
import { chainOf } from './workRules'

/** The status and the answer only: the request carries the session's headers. */
function describe(failure: unknown): string {
  if (failure instanceof HttpFailure) return JSON.stringify({ status: failure.status, data: failure.data })
  return failure instanceof RefusedError ? JSON.stringify(failure.data) : String(failure)
}

/** One work of housekeeping or of preventive maintenance, kept current. */
export function useWorkItem(workID: number | null, variant: DetailVariant) {
  let isLeft = false
  onScopeDispose(() => (isLeft = true))
  // Most work is in the member's own zub, whose set-up can be read beside it.
  void qvFinishSetup.ready({ zubID: getDefaultZub(variant.type) ?? 0, basicSettingsType: variant.type })
  let prepared: Promise<unknown> | undefined

  /** The work shows without its zub's own words and settings, which follow, when these take long. */
  function prepare(work: WorkGroupRecord): Promise<void> {
    if (work.zubID)
      qvFinishSetup.read(work).catch((failure: unknown) => isLeft || tellSetupFailure(variant.type, failure))
    return qvFinishSetup.ready(work)
  }

  async function read(): Promise<WorkDetails> {
    if (workID === null) throw new RefusedError({ success: false })
    const [details] = await Promise.all([detailApi.details(workID, variant.type), rights.promise])
    await (prepared ??= prepare(details.work))
    // Without its checklist the room would count as done.
    if (hasNewLabel(details.work)) await qvFinishSetup.ready(details.work)
    return details
  }

  const isAbout = (ID: number | null, reference: ItemRef) =>
    ID !== null && getItemURL(reference) === getWorkDetailUrl(ID, variant.type)

  const source = useItemDetail<WorkDetails>({
    read,
    everyReadCounts: true,
    isAbout: (reference) => isAbout(workID, reference),
    // A cleaning is not over for whoever observes it before it is inspected.
    showsStateOf: ({ work }, reference) => chainOf(work).some(({ ID }) => isAbout(ID, reference)),
    markRead: ({ work }) => disableNotifications(variant.itemType, work.ID),
    itemIn: 'work',
    commentsOf: ({ work: { ID: subjectID, zubID, commentPool: pool, previousReadTime } }) => ({
      base: 'housekeeping/comments',
      subject: { subjectID, zubID, itemType: variant.itemType, previousReadTime },
      pool,
      readPool: async () => (await detailApi.details(subjectID)).work.commentPool,
      allowComment: true,
    }),
    onFailure: (failure) => console.error(`Work not found! ____ ${describe(failure)}`),
  })

  let latest = Promise.resolve()
  /** Settles once the work is on show as it was after the call, also if it was read again meanwhile. Never rejects. */
  async function reload(): Promise<void> {
    await (latest = source.reload())
    await latest
  }

  // The work comes with what the member may do to it.
  watch(
    () => rights.table,
    (_, before) => before && void reload(),
  )

  return { ...source, reload }
}
