/*
 * Collects the open entries at a work's place from several listings that run side by side. An
 * asset is asked only for its repairs; other units are asked by location, for repairs, guest
 * requests and the zub's tools.
 */
import { ajax } from '@/core/http/ajax'
import { zubs } from '@/core/zubs/zubs'
import { readEach } from '@/lib/wire'
import type { TaskRecord } from '@/tasks/item/taskRecord'
import { entriesOf, type ListingAnswer } from '@/tasks/item/tasksApi'
import { toTask } from '@/tasks/item/toTask'
import type { WireTask } from '@/tasks/item/wireTask'
import type { WorkContext } from '../workContext'

async function repairsOfAsset(assetID: number): Promise<TaskRecord[]> {
  const request = ajax<{ repairEvents?: WireTask[] }>('assetManagement/repairListByAsset')
  const { repairEvents } = await request.post({ assetID, filterOpenState: true })
  return readEach(repairEvents, toTask)
}

/**
 * The requests start as soon as this is called, so the promises must be handed on at once, or a
 * rejection would go unhandled.
 */
function queriesOf({ work, variant, hasProduct }: WorkContext): Promise<TaskRecord[]>[] {
  const { workUnit: unit, zubID } = work.value
  if (unit.type === 'asset')
    return variant.listsAssetRepairs && hasProduct('repairTool') ? [repairsOfAsset(unit.objID)] : []

  const filters = { filter: 'all', locationID: unit.objID, showDone: '0', sort: 'createTimeDesc' }
  const list = async (endpoint: string, toolName?: string) =>
    entriesOf(await ajax<ListingAnswer>(endpoint).post({ ...filters, toolName })) ?? []
  // `Promise.allSettled` keeps this order, whichever answer comes first.
  return [
    ...(hasProduct('repairTool') ? [list('tasks2/repairs.json')] : []),
    ...(hasProduct('guestRequest') ? [list('guestRequest.json')] : []),
    ...Object.keys(zubs.getTmTools(zubID)).map((toolName) => list('tmTool1.json', toolName)),
  ]
}

/** What is still open at the work's place. A kind that cannot be read is left out. */
export async function getOpenEntries(context: WorkContext): Promise<TaskRecord[]> {
  const outcomes = await Promise.allSettled(queriesOf(context))
  return outcomes.flatMap((outcome) => (outcome.status === 'fulfilled' ? outcome.value : []))
}
