import type { AssetDate, AssetRecord } from '@/common/assets/assetRecord'
import { roomLocations } from '@/core/reference/roomLocations'
import { t } from '@/i18n/lang'

export const dateCaptions = (): Record<AssetDate | 'createTime', string> => ({
  purchaseDate: t('Purchase date', 'asset'),
  firstUseDate: t('First use date', 'asset'),
  warrantyEnd: t('Warranty end', 'asset'),
  endOfLife: t('End of life', 'asset'),
  createTime: t('Create time', 'asset'),
})

/** The tree location and the free-text place. Reactive. */
export function placeOf({ locationID, locExtra }: AssetRecord, name: 'name' | 'shortName' = 'name'): string {
  return [roomLocations.getSearchInputValue(locationID)?.[name], locExtra].filter(Boolean).join(', ')
}

/** With at least that many decimals; a more exact value is not rounded. */
export function amountText(value: number, decimals = 0): string {
  const minimumFractionDigits = Math.min(Math.max(decimals, 0), 10)
  return value.toLocaleString(undefined, { minimumFractionDigits, maximumFractionDigits: 10 })
}

/** A reading as it stands on the meter. */
export const readingText = (
  { decimalCount, counterUnit }: Pick<AssetRecord, 'decimalCount' | 'counterUnit'>,
  quantity: number,
): string => `${amountText(quantity, decimalCount)} ${counterUnit}`
