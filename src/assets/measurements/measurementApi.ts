import { postToAssets } from '@/common/assets/assetManagementApi'
import type { AssetRecord } from '@/common/assets/assetRecord'
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, RefusedError } from '@/core/http/answers'
import { toDate, toStamp } from '@/lib/dates/stamps'
import { filled, readEach, toNumber, type WireNumber, type WireRecord } from '@/lib/wire'

export interface WireMeasurement {
  ID: WireNumber
  value: WireNumber
  measurementTime: WireNumber
  lastEditInfo?: WireRecord<{ createrID: WireNumber; measurementTime: WireNumber }>
}

export interface MeasurementRecord {
  ID: number
  value: number
  measurementTime: number
  /** Who changed it last, and when. */
  lastEditInfo?: { createrID: number; measurementTime: number }
}

/** Unix seconds on the first and the last day. */
export type Period = Record<'periodStart' | 'periodEnd', number | null>

export interface MeasurementVerdict {
  /** A text for the member. */
  warningMessage?: string | null
}

function toMeasurement({ ID, value, measurementTime, lastEditInfo }: WireMeasurement): MeasurementRecord {
  const edit = filled(lastEditInfo)
  return {
    ID: toNumber(ID),
    value: toNumber(value),
    measurementTime: toNumber(measurementTime),
    ...(edit && {
      lastEditInfo: { createrID: toNumber(edit.createrID), measurementTime: toNumber(edit.measurementTime) },
    }),
  }
}

/** Both days count as a whole, whatever time of day they were picked with. */
function boundsOf({ periodStart, periodEnd }: Period): Partial<Period> {
  const [first, last] = [toDate(periodStart), toDate(periodEnd)]
  first?.setHours(0, 0, 0)
  last?.setHours(23, 59, 59)
  return { ...(first && { periodStart: toStamp(first) }), ...(last && { periodEnd: toStamp(last) }) }
}

/** With an `error`, a text for the member, nothing was stored. */
async function submit(endpoint: string, body: object): Promise<MeasurementVerdict> {
  const answer = await ajax<MeasurementVerdict & { error?: string | null }>(
    `assetManagement/${endpoint}`,
  ).post(body)
  if (answer.error) throw new RefusedError(answer)
  return ensureNotRefused(answer)
}

/** Why the server has stored nothing, if it says so. */
export const refusalOf = (failure: unknown): string | undefined =>
  failure instanceof RefusedError && failure.reason ? failure.reason : undefined

const ROUNDING_ERROR = 1e-6

/** A meter may count in tens. The server converts whatever is entered, also a correction. */
export const isStoredAs = ({ counterFactor }: AssetRecord, entered: number, stored: number): boolean =>
  Math.abs(stored - entered * counterFactor) < ROUNDING_ERROR

export const measurementApi = {
  async getMeasurements(assetID: number, period: Period): Promise<MeasurementRecord[]> {
    const body = { assetID, ...boundsOf(period) }
    const answer = await postToAssets<{ measurements?: WireMeasurement[] }>('measurements.json', body)
    return readEach(ensureHolds(answer, 'measurements').measurements, toMeasurement)
  },

  /** One of them as it is now. Nothing if it has gone. */
  async getMeasurement(assetID: number, { ID, measurementTime: day }: MeasurementRecord) {
    const ofDay = await measurementApi.getMeasurements(assetID, { periodStart: day, periodEnd: day })
    return ofDay.find((measurement) => measurement.ID === ID)
  },

  exportMeasurements: (assetID: number, period: Period) =>
    postToAssets('amExport/measurements', { assetIDs: [assetID], ...boundsOf(period) }),

  saveMeasurement: (asset: AssetRecord, value: number, measurementTime: Date) =>
    submit('saveMeasurement', {
      data: { assetID: asset.ID, value, unit: asset.counterUnit, measurementTime },
    }),

  /** Without a value the measurement is deleted. */
  modifyMeasurement: ({ measurementType }: AssetRecord, measurementID: number, value?: number) =>
    submit('modifyMeasurement', {
      measurementID,
      action: value === undefined ? 'delete' : 'edit',
      data: { measurementType, value },
    }),
}
