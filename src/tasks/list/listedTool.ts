import type { TmToolRecord } from '@/core/zubs/tmTools'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'

/** A tool for a list over all zubs: in the words of the current one, and with the type trees of each. */
export function listedTool(key: string | undefined): TmToolRecord | undefined {
  const merged = zubs.getTmToolByKey(key)
  if (!merged) return undefined
  const tool = { ...merged, ...zubs.getTmToolByKey(key, zubGlobals.zub?.ID) }
  const trees = [...Object.values(zubs.getTmToolPerZub(merged.key)), tool].flatMap(
    (record) => record.trees ?? [],
  )
  return { ...tool, trees: [...new Map(trees.map((tree) => [tree.key, tree])).values()] }
}
