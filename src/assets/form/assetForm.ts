/*
 * Turns a stored asset into the flat, editable state of the asset form, and says what a newly
 * picked counter type does to that state. The mode decides how much is carried over: only an edit
 * keeps the ID, and only a replacement drops the dates, the cost and the meter values while it
 * remembers which asset it replaces. A type or location that is not chosen is null here, whereas
 * the record may hold 0 for it.
 */
import type { CounterType } from '@/common/assets/assetConfiguration'
import {
  ASSET_DATES,
  ASSET_TEXTS,
  type AssetDate,
  type AssetRecord,
  type AssetText,
} from '@/common/assets/assetRecord'
import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import { recordOf } from '@/lib/collections/recordOf'
import { storedRecipients } from '@/shell/recipients/recipientSet'

export type FormMode = 'new' | 'edit' | 'copy' | 'replace'

export interface AssetForm extends Record<AssetText, string>, Record<AssetDate, number | null> {
  /** 0 until the asset has been saved. */
  ID: number
  zubID: number
  replacedAssetID: number
  dataTypeID: number
  assetTypeID: number | null
  locationID: number | null
  locExtra: string
  status: string[]
  recipientList: Recipient[]
  purchaseCost: number | null
  hasCounterBlock: boolean
  counterType: string
  counterTypeUnitID: number
  counterValue: number | null
  counterFactor: number | null
  decimalCount: number
  disableShrinkingValues: boolean
  measurementType: string
}

export function toForm(asset: AssetRecord, mode: FormMode): AssetForm {
  // A replacement is another device in the same place: it has its own purchase and its own meter.
  const own = mode === 'replace' ? undefined : asset
  // For an asset with the ID 7, "edit" gives ID 7 and replacedAssetID 0, "copy" gives 0 and 0,
  // "replace" gives 0 and 7. The status list is copied, so that a change of the form's list does
  // not reach the record.
  return {
    ...recordOf(ASSET_TEXTS, (key) => asset[key]),
    ...recordOf(ASSET_DATES, (key) => own?.[key] ?? null),
    ID: mode === 'edit' ? asset.ID : 0,
    zubID: asset.zubID,
    replacedAssetID: mode === 'replace' ? asset.ID : 0,
    dataTypeID: asset.dataTypeID,
    assetTypeID: asset.assetTypeID || null,
    locationID: asset.locationID || null,
    locExtra: asset.locExtra,
    status: [...asset.status],
    recipientList: storedRecipients(asset.recipientJson).slice(0, 1),
    purchaseCost: own?.purchaseCost ?? null,
    hasCounterBlock: asset.counterType !== '',
    counterType: asset.counterType,
    counterTypeUnitID: asset.counterTypeUnitID,
    counterValue: own?.counterValue ?? null,
    counterFactor: own?.counterFactor ?? null,
    decimalCount: asset.decimalCount,
    disableShrinkingValues: asset.disableShrinkingValues,
    measurementType: asset.measurementType,
  }
}

/** What changes when the member picks a counter type. The unit of the former type must go: it names that type. */
export function counterChoice(
  form: AssetForm,
  { key, units, hasConsumption }: CounterType,
): Partial<AssetForm> {
  // A sole unit is chosen at once. With none or several the ID becomes 0, which the validation
  // takes as not given, so the member has to pick one.
  return {
    counterType: key,
    counterTypeUnitID: units.length === 1 ? (units[0]?.ID ?? 0) : 0,
    disableShrinkingValues: hasConsumption && form.disableShrinkingValues,
  }
}
