/*
 * Answers a list request by narrowing the assets in steps and then sorting what is left. The name
 * must contain the searched text, and each filter that the request names must pass. Dates are
 * compared through one function that turns them into seconds, so the period filter and the sort
 * read a field the same way.
 */
import type { Fields } from '../fields'
import { isInDays } from '../housekeeping/days'
import { referenceOf } from '../reference/seed'
import { isWithin } from '../reference/tree'
import type { Demo } from '../state'
import type { DemoAsset } from './model'
import { assetsOf } from './seed'

export const DATES = ['purchaseDate', 'firstUseDate', 'warrantyEnd', 'endOfLife'] as const

/**
 * A date text is read as local noon of its day. A missing or unreadable date gives NaN, which
 * becomes 0 and so sorts as the oldest. A field outside DATES falls back to the creation time.
 */
function timeOf(asset: DemoAsset, field: string): number {
  const date = DATES.find((key) => key === field)
  return date ? Date.parse(`${asset[date]}T12:00`) / 1000 || 0 : asset.createTime
}

/**
 * "purchaseDateAsc" gives the field purchaseDate ascending. Without a suffix just "name" ascends,
 * so the default "createTime" puts the newest first. Equal times fall back to the ID, in the same
 * direction.
 */
function order(sort: string) {
  const field = sort.replace(/(Asc|Desc)$/, '')
  const direction = sort === 'name' || sort.endsWith('Asc') ? 1 : -1
  return (a: DemoAsset, b: DemoAsset) =>
    direction *
    (field === 'name' ? a.name.localeCompare(b.name) : timeOf(a, field) - timeOf(b, field) || a.ID - b.ID)
}

/** The assets that a list request asks for, in its order. */
export function listAssets(demo: Demo, body: Fields): DemoAsset[] {
  const { assets, types } = assetsOf(demo)
  const text = body.text('q', body.text('name', '')).toLowerCase()
  // Values arrive as text, so the ID filters convert them. The one for meteringDevice ignores its
  // value: being named in the request is enough.
  const filters: Record<string, (asset: DemoAsset, value: string) => boolean> = {
    zubID: (asset, ID) => asset.zubID === Number(ID),
    typeID: (asset, ID) => isWithin(types, asset.assetTypeID, Number(ID)),
    locationID: (asset, ID) => isWithin(referenceOf(demo).locations, asset.locationID, Number(ID)),
    status: (asset, status) => asset.status.includes(status),
    recipient: (asset, ID) => asset.recipient === Number(ID),
    recipientGroup: (asset, ID) => asset.recipientGroup === Number(ID),
    meteringDevice: (asset) => asset.counterType !== '',
    dateFilter: (asset, field) => isInDays(timeOf(asset, field), body, 'periodStart', 'periodEnd'),
  }
  const asked = Object.entries(filters).filter(([name]) => body.has(name))
  // The filters make a new array, so the sort leaves the stored order alone.
  return assets
    .filter((asset) => asset.name.toLowerCase().includes(text))
    .filter((asset) => asked.every(([name, passes]) => passes(asset, body.text(name))))
    .sort(order(body.text('sort', 'createTime')))
}
