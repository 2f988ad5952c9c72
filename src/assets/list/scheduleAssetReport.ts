/*
 * Asks the member which of two reports to schedule and passes the choice on to the report task.
 * The keys of one object are at once the choices, the report types and the way to the contents
 * that belong to them.
 */
import { ASSET_DATES, ASSET_TEXTS } from '@/common/assets/assetRecord'
import type { ZubRecord } from '@/core/zubs/records'
import { t } from '@/i18n/lang'
import type { Filters } from '@/shell/list/filters/filters'
import { report } from '@/tasks/pdf/report'
import { chooseOne } from '@/ui/dialogs/sheets'

const REPORT_FIELDS = [
  ...ASSET_TEXTS,
  'status',
  'assetTypeID',
  'locationID',
  'purchaseCost',
  ...ASSET_DATES,
] as const

/** A regular report of the listed assets, or of their readings. */
export async function scheduleAssetReport(
  filters: Filters,
  { ID, timezone }: Pick<ZubRecord, 'ID' | 'timezone'>,
): Promise<void> {
  // Both carry the filters of the list, but only the export of the assets names its fields.
  const contents = {
    assetExport: { filters, reportFields: REPORT_FIELDS },
    assetsMeasurementsExport: { filters },
  }
  const reportType = await chooseOne<keyof typeof contents>({
    title: t('Schedule report', 'asset'),
    options: [
      { value: 'assetExport', label: t('Assets', 'assets') },
      { value: 'assetsMeasurementsExport', label: t('Measurements', 'assets') },
    ],
  })
  // Without a choice nothing is opened.
  if (reportType) report.open({ reportType, meta: contents[reportType], zubID: ID, timezone })
}
