/*
 * Describes an asset as the server sends it and as the app holds it, and converts the first into
 * the second. The conversion settles the gaps, so readers of a record meet numbers, texts and
 * arrays, with null left for dates, amounts and the pool, where "not given" must differ from a
 * value. The two key lists drive both the types and the conversion.
 */
import { getDateFromText, toStamp } from '@/lib/dates/stamps'
import { recordOf } from '@/lib/collections/recordOf'
import {
  filled,
  toFlag,
  toList,
  toNumber,
  toText,
  type WireFields,
  type WireFlag,
  type WireList,
  type WireNumber,
  type WireRecord,
} from '@/lib/wire'
import { recipientsToJson, type RecipientSet } from '@/shell/recipients/recipientSet'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import type { CustomFieldValueRecord } from '../customFields/customFieldValue'
import { knownEntries } from '../sending/knownEntries'

/**
 * A name added here becomes a field of the wire type and of the record, and toAsset converts it
 * without further code.
 */
export const ASSET_TEXTS = ['name', 'description', 'supplier', 'make', 'model', 'serialNumber'] as const
export const ASSET_DATES = ['purchaseDate', 'firstUseDate', 'warrantyEnd', 'endOfLife'] as const

export type AssetText = (typeof ASSET_TEXTS)[number]
export type AssetDate = (typeof ASSET_DATES)[number]

export interface WireAsset
  extends
    WireFields<AssetText | AssetDate | 'counterType' | 'counterUnit' | 'measurementType', string>,
    WireFields<
      'assetTypeID' | 'dataTypeID' | 'locationID' | 'customFieldPoolID' | 'purchaseCost',
      WireNumber
    >,
    WireFields<'counterTypeUnitID' | 'counterValue' | 'counterFactor' | 'decimalCount', WireNumber>,
    WireFields<'disableShrinkingValues' | 'hasPPMWork' | 'hasRepair', WireFlag> {
  ID: WireNumber
  zubID: WireNumber
  status?: string[] | null
  displayStatus?: WireList<string>
  /**
   * The record has no meta; toAsset lifts locExtra to the top level.
   */
  meta?: { locExtra?: string | null } | null
  /**
   * Entries may be null. toAsset drops them by putting an empty array in their place, which
   * flatMap flattens away.
   */
  recipientList?: WireList<{ ID: WireNumber; meta?: unknown; isPublic?: unknown } | null>
  customFieldValuesList?: CustomFieldValueRecord[] | null
  attachementPool?: WireRecord<{ ID: WireNumber; sort?: string }>
  attachements?: AttachmentRecord[] | null
}

/** A missing ID is 0 and a missing text empty. The dates are Unix seconds of local midnight. */
export interface AssetRecord extends Record<AssetText, string>, Record<AssetDate, number | null> {
  ID: number
  itemType: 'amAsset'
  zubID: number
  purchaseCost: number | null
  status: string[]
  displayStatus: string[]
  assetTypeID: number
  dataTypeID: number
  locationID: number
  /** A free-text place, beside or instead of the tree location. */
  locExtra: string
  recipientJson: RecipientSet
  /** Empty for an asset that is no metering device. */
  counterType: string
  counterTypeUnitID: number
  counterUnit: string
  /** The initial meter value. */
  counterValue: number | null
  /**
   * Never 0: a missing factor or 0 becomes 1, so multiplying by it leaves a reading unchanged.
   */
  counterFactor: number
  decimalCount: number
  disableShrinkingValues: boolean
  /**
   * An empty or missing type becomes "meterReading".
   */
  measurementType: string
  customFieldPoolID: number
  customFieldValuesList: CustomFieldValueRecord[]
  /**
   * A copy with its ID as a number, so a new sort set on it leaves the wire record as it was.
   */
  attachementPool: { ID: number; sort?: string } | null
  attachements: AttachmentRecord[]
  hasPPMWork: boolean
  hasRepair: boolean
}

/**
 * Keeps "not given" apart from zero: null, undefined and "" give null, while 0 stays an amount.
 * toNumber alone returns a number and can't tell the two apart.
 */
const toAmount = (value?: WireNumber | null) => (value == null || value === '' ? null : toNumber(value))

/**
 * A text that yields no date gives null, the same as a missing one.
 */
function toDay(text?: string | null): number | null {
  const day = getDateFromText(text)
  return day ? toStamp(day) : null
}

export function toAsset(wire: WireAsset): AssetRecord {
  // A side effect of each conversion: the ID is noted under "asset" before the record is built, so
  // toAsset is more than a pure mapping.
  knownEntries.note('asset', toNumber(wire.ID))
  const pool = filled(wire.attachementPool)
  return {
    ...recordOf(ASSET_TEXTS, (key) => toText(wire[key])),
    ...recordOf(ASSET_DATES, (key) => toDay(wire[key])),
    ID: toNumber(wire.ID),
    itemType: 'amAsset',
    zubID: toNumber(wire.zubID),
    purchaseCost: toAmount(wire.purchaseCost),
    status: toList(wire.status),
    displayStatus: toList(wire.displayStatus),
    assetTypeID: toNumber(wire.assetTypeID),
    dataTypeID: toNumber(wire.dataTypeID),
    locationID: toNumber(wire.locationID),
    locExtra: wire.meta?.locExtra ?? '',
    recipientJson: recipientsToJson(toList(wire.recipientList).flatMap((recipient) => recipient ?? [])),
    counterType: wire.counterType ?? '',
    counterTypeUnitID: toNumber(wire.counterTypeUnitID),
    counterUnit: wire.counterUnit ?? '',
    counterValue: toAmount(wire.counterValue),
    counterFactor: toNumber(wire.counterFactor) || 1,
    decimalCount: toNumber(wire.decimalCount),
    disableShrinkingValues: toFlag(wire.disableShrinkingValues),
    measurementType: wire.measurementType?.length ? wire.measurementType : 'meterReading',
    customFieldPoolID: toNumber(wire.customFieldPoolID),
    customFieldValuesList: toList(wire.customFieldValuesList),
    attachementPool: pool ? { ...pool, ID: toNumber(pool.ID) } : null,
    attachements: toList(wire.attachements),
    hasPPMWork: toFlag(wire.hasPPMWork),
    hasRepair: toFlag(wire.hasRepair),
  }
}
