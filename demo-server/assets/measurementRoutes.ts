/*
 * Registers the routes that list, add, change, delete and export the readings of meters. The
 * readings lie in one map by asset ID, oldest first. New and changed readings both go through one
 * function that checks them and keeps that order, on which the period query relies when it
 * reverses its result. Each route also looks the asset up on behalf of the calling user before it
 * answers or changes anything.
 */
import type { MeasurementVerdict } from '@/assets/measurements/measurementApi'
import type { Api } from '../api'
import { DAY, now } from '../clock'
import type { Fields } from '../fields'
import { badRequest, refuse } from '../refusals'
import { assetFor } from './access'
import type { DemoAsset, DemoMeasurement } from './model'
import { assetsOf } from './seed'

export function measurementRoutes(api: Api): void {
  const { demo } = api
  const state = () => assetsOf(demo)
  // An asset without an entry gives a fresh empty list that is not in the map, so changes must be
  // written back with set.
  const readingsOf = (assetID: number) => state().measurements.get(assetID) ?? []
  const others = (assetID: number, ID: number) => readingsOf(assetID).filter((reading) => reading.ID !== ID)

  /** Newest first. The period's end is the start of its last day. */
  function inPeriod(asset: DemoAsset, body: Fields): DemoMeasurement[] {
    // Adding a day includes the whole last day. Without a given end the sum stays Infinity, so
    // nothing is cut off.
    const [start, end] = [body.number('periodStart', 0), body.number('periodEnd', Infinity) + DAY]
    return readingsOf(asset.ID)
      .filter(({ measurementTime: time }) => time >= start && time < end)
      .reverse()
  }

  // Puts the reading in place of one with the same ID, or adds it. The map is written after the
  // check, so a refused value leaves the stored readings as they were.
  function store(asset: DemoAsset, reading: DemoMeasurement): MeasurementVerdict & { success: true } {
    const readings = [...others(asset.ID, reading.ID), reading].sort(
      (a, b) => a.measurementTime - b.measurementTime,
    )
    // The predecessor in time, not the one entered last. The earliest reading has none and is
    // measured against the asset's start value. If that is null or 0, both the check and the
    // warning are skipped.
    const before = readings[readings.indexOf(reading) - 1]?.value ?? asset.counterValue
    if (asset.disableShrinkingValues && before && reading.value < before) {
      refuse(`The value is below the previous reading of ${before} ${asset.counterUnit}.`)
    }
    state().measurements.set(asset.ID, readings)
    // After 100, a value of 201 warns and 200 does not. The reading is stored either way.
    const isLeap = before && reading.value > 2 * before
    return {
      success: true,
      warningMessage: isLeap ? 'The value is more than twice the previous reading.' : null,
    }
  }

  /** What was read off a meter that may count in tens. */
  const valueIn = (data: Fields, { counterFactor = 1 }: DemoAsset) => data.number('value') * counterFactor

  api.post('assetManagement/measurements.json', ({ body, userID }) => ({
    success: true,
    measurements: inPeriod(assetFor(demo, userID, body.number('assetID')), body),
  }))

  api.post('assetManagement/saveMeasurement', ({ body, userID }) => {
    const data = body.record('data')
    const asset = assetFor(demo, userID, data.number('assetID'))
    // An unreadable time gives NaN, which is falsy and so refused. Milliseconds are cut to whole
    // seconds.
    const measurementTime =
      Math.floor(Date.parse(data.text('measurementTime')) / 1000) || badRequest('no time')
    if (data.text('unit') !== asset.counterUnit) badRequest('not the unit of this asset')
    return store(asset, {
      ID: ++state().lastID,
      value: valueIn(data, asset),
      measurementTime,
    })
  })

  api.post('assetManagement/modifyMeasurement', ({ body, userID }) => {
    // The request names just the reading, so the lists are flattened with their asset IDs to find
    // its owner. The right to edit can be checked only after that.
    const all = [...state().measurements].flatMap(([assetID, readings]) =>
      readings.map((reading) => ({ assetID, reading })),
    )
    const { assetID, reading } =
      all.find((entry) => entry.reading.ID === body.number('measurementID')) ??
      refuse('This measurement no longer exists.')
    const asset = assetFor(demo, userID, assetID, 'edit')
    if (body.oneOf('action', ['edit', 'delete']) === 'edit') {
      const lastEditInfo = { createrID: userID, measurementTime: now() }
      // The spread keeps the ID and the time of reading, so the changed value replaces the old one
      // at the same place in the order.
      return store(asset, { ...reading, value: valueIn(body.record('data'), asset), lastEditInfo })
    }
    state().measurements.set(assetID, others(assetID, reading.ID))
    return { success: true }
  })

  api.post('assetManagement/amExport/measurements', ({ body, userID }) => {
    // Assets follow the order of the request, and the rows of each run newest first. Times are
    // stored in seconds, hence the factor, and are written in UTC.
    const lines = body.numbers('assetIDs').flatMap((ID) => {
      const asset = assetFor(demo, userID, ID)
      return inPeriod(asset, body).map(({ measurementTime, value }) =>
        [asset.name, new Date(measurementTime * 1000).toISOString(), value, asset.counterUnit].join(';'),
      )
    })
    return { csv: ['Asset;Time;Value;Unit', ...lines].join('\n') }
  })
}
