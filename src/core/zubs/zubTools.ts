import { mergeTools, type TmToolMap, type TmToolRecord, withFieldLabels } from './tmTools'
import { zubGlobals } from './zubGlobals'
import { zubsCore } from './zubsCore'

function toolsOf(zubID: number | undefined): TmToolRecord[] {
  return zubID === undefined ? [] : (zubsCore.get()[zubID]?.tmTools ?? [])
}

/** The tools of one zub by key; without a zub, those of all zubs merged, the current zub's first. */
function getTmTools(zubID?: number): TmToolMap {
  const zubIDs = zubID ? [zubID] : [zubGlobals.zub?.ID, ...zubsCore.getArray().map((zub) => zub.ID)]
  return mergeTools(zubIDs.flatMap(toolsOf))
}

function getTmToolByKey(key: string | undefined, zubID?: number): TmToolRecord | undefined {
  const tool = Object.values(getTmTools(zubID)).find((candidate) => candidate.key === key)
  return tool && withFieldLabels(tool)
}

/** The task-tool look-ups of `zubs`. */
export const zubTools = {
  getTmTools,
  getTmToolByKey,

  /** Each zub's own record of a tool, by zub ID. Zubs that lack the tool are left out. */
  getTmToolPerZub(key: string): Record<number, TmToolRecord> {
    return Object.fromEntries(
      zubsCore.getArray().flatMap(({ ID }) => {
        const tool = getTmToolByKey(key, ID)
        return tool ? [[ID, tool] as const] : []
      }),
    )
  },

  /** The item types of the tools of one zub, or of all zubs. */
  getTmToolV2TasksType(zubID?: number): string[] {
    const zubIDs = zubID ? [zubID] : zubsCore.getArray().map((zub) => zub.ID)
    const tools = zubIDs.flatMap((ID) => Object.values(getTmTools(ID)))
    return [...new Set(tools.map((tool) => tool.v2_tasks_type).filter(Boolean))]
  },
}
