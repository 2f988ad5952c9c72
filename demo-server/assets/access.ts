/*
 * Decides what a member may do with assets, by asking for the member's right in the zub concerned.
 */
import { hasRight, memberOf } from '../hotel/hotel'
import { refuse } from '../refusals'
import type { Demo } from '../state'
import type { DemoAsset } from './model'
import { assetsOf } from './seed'

export function mayOnAssets(demo: Demo, userID: number, zubID: number, action: string): boolean {
  return hasRight(memberOf(demo, userID), zubID, 'asset', action)
}

export function requireRight(demo: Demo, userID: number, zubID: number, action: string): void {
  if (!mayOnAssets(demo, userID, zubID, action)) refuse('no access')
}

/** The asset, if the member may do that with it. */
export function assetFor(demo: Demo, userID: number, assetID: number, action = 'read'): DemoAsset {
  // The zub comes from the asset, not from the request. An unknown ID is refused before any right
  // is looked at.
  const asset = assetsOf(demo).assets.find(({ ID }) => ID === assetID) ?? refuse('asset not found')
  requireRight(demo, userID, asset.zubID, action)
  return asset
}
