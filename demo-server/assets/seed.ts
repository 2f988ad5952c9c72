/*
 * Builds the starting assets of both hotels, with their meter readings and custom field values,
 * and the state that the asset routes share. Short rows give name, type and place; everything else
 * is computed from a row's position and zub, so the data comes out the same but for dates, which
 * are counted from today. Building the assets also writes into the data type state, where the
 * custom values live. Types, tags and the common ID counter are added at the end.
 */
import { dayFromToday, HOUR } from '../clock'
import { GROUP, USER, ZUB } from '../hotel/ids'
import { PLACE, ROOM_NUMBERS, roomID } from '../reference/locations'
import { defineState, type Demo } from '../state'
import { dataTypesOf } from '../types/dataTypes'
import { counterOf, newAsset, type DemoAsset, type DemoMeasurement } from './model'
import { ASSET_TYPE, assetTypeID, seedAssetTypes } from './types'

/**
 * The start value is the count before the first reading; daily is the average use per day.
 */
interface Meter {
  unitID: number
  start: number
  daily: number
}

type Row = [name: string, type: keyof typeof ASSET_TYPE, locationID: number, meter?: Meter]

/**
 * The position of a row decides its ID, age, make and supplier. The seeded tags point to 101 and
 * 111, the first boiler and the main water meter, so a row inserted before these would shift the
 * tags to other assets. Add new rows after them.
 */
const city: Row[] = [
  ['Boiler 1', 'boiler', PLACE.boilerRoom],
  ['Boiler 2', 'boiler', PLACE.boilerRoom],
  ['Guest lift', 'lift', PLACE.lifts],
  ['Service lift', 'lift', PLACE.lifts],
  ['Air conditioner, conference room', 'airConditioner', PLACE.conferenceRoom],
  ['Combi steamer', 'cooking', PLACE.kitchen],
  ['Cold store', 'cooling', PLACE.kitchen],
  ['Ice machine', 'cooling', PLACE.bar],
  ['Dishwasher', 'washing', PLACE.kitchen],
  ['Washing machine', 'washing', PLACE.laundry],
  ['Main water meter', 'waterMeter', PLACE.boilerRoom, { unitID: 1, start: 410, daily: 21 }],
  ['Main electricity meter', 'powerMeter', PLACE.garage, { unitID: 3, start: 21_500, daily: 1150 }],
  ['Gas meter', 'gasMeter', PLACE.boilerRoom, { unitID: 4, start: 2310, daily: 140 }],
  ['Fire extinguisher, lobby', 'extinguisher', PLACE.lobby],
  ['Defibrillator', 'defibrillator', PLACE.reception],
  ...(ROOM_NUMBERS[ZUB.city].at(-1) ?? []).flatMap((suite): Row[] => [
    [`Television ${suite}`, 'television', roomID(ZUB.city, suite)],
    [`Minibar ${suite}`, 'minibar', roomID(ZUB.city, suite)],
  ]),
]

const resort: Row[] = [
  ['Indoor pool pump', 'pump', PLACE.indoorPool],
  ['Outdoor pool pump', 'pump', PLACE.outdoorPool],
  ['Sauna heater', 'boiler', PLACE.sauna],
  ['Drinks cooler', 'cooling', PLACE.beachBar],
  ['Pool water meter', 'waterMeter', PLACE.outdoorPool, { unitID: 1, start: 140, daily: 6 }],
]

/** The fields of an appliance. */
export const FIELD = { power: 10, safetyTest: 11 }
/**
 * A type missing here gets no custom values and is priced as if it had 1 kW. A boiler costs 290 +
 * 240 * 150 = 36290, a television 440.
 */
const POWER_IN_KW: Partial<Record<Row[1], number>> = {
  boiler: 240,
  lift: 11,
  airConditioner: 7,
  cooking: 18,
  cooling: 2,
  washing: 9,
}
const MAKES = ['Nordwerk', 'Halvern', 'Castelmo', 'Brightfold']
const SUPPLIERS = ['Weller Building Services', 'Harbour Hotel Supplies']
const STATUS_BY_NAME: Record<string, string> = { 'Guest lift': 'inRepair', 'Ice machine': 'defective' }

/**
 * The Swedish locale writes dates as YYYY-MM-DD, the form that the listing needs when it appends a
 * time and parses the result.
 */
const dayText = (days: number) => new Date(dayFromToday(days) * 1000).toLocaleDateString('sv-SE')

/** The city hotel's assets count from 101, the resort's from 201. The later in the list, the older. */
function toAsset(zubID: number, [name, type, locationID, meter]: Row, index: number): DemoAsset {
  const ID = zubID * 100 + index + 1
  // In days. The first city asset is 200 days old, the eleventh 650, and the first of the resort
  // 600.
  const age = 200 + index * 45 + (zubID - 1) * 400
  // Dates hang on the age, so the list mixes running and expired warranties: in the city the
  // twelfth row still has 35 days left, and the thirteenth ran out 10 days ago. The meter fields
  // are spread last, to override the empty ones that newAsset sets.
  return newAsset({
    ID,
    zubID,
    name,
    locationID,
    assetTypeID: assetTypeID(zubID, ASSET_TYPE[type]),
    createrID: zubID === ZUB.city ? USER.dispatcher : USER.resort,
    createTime: dayFromToday(-age),
    status: [STATUS_BY_NAME[name] ?? 'inUse'],
    ...(meter && zubID === ZUB.city
      ? { recipient: USER.technician }
      : { recipientGroup: zubID === ZUB.city ? GROUP.maintenance : GROUP.resortMaintenance }),
    make: MAKES[index % MAKES.length],
    model: `${name.charAt(0)}X ${200 + index * 20}`,
    serialNumber: `SN-${ID * 7919}`,
    supplier: SUPPLIERS[index % SUPPLIERS.length],
    purchaseCost: 290 + (POWER_IN_KW[type] ?? 1) * 150,
    purchaseDate: dayText(-age - 14),
    firstUseDate: dayText(-age),
    warrantyEnd: dayText(730 - age),
    endOfLife: dayText(3650 - age),
    ...(meter && {
      ...counterOf(meter.unitID),
      counterValue: meter.start,
      decimalCount: 1,
      disableShrinkingValues: 1,
    }),
  })
}

/** Read every third morning, the last time yesterday. */
function readingsOf(assetID: number, { start, daily }: Meter): DemoMeasurement[] {
  // The sine makes the use uneven, but three days of use outweigh its swing, so values never fall,
  // as the check on shrinking values expects. The water meter starts with 410 + 21 * 3 = 473 and
  // goes on to 553.7. The list is built oldest first, the order that the measurement routes keep.
  // IDs run from 11100 for asset 111, well below the counter for new entries.
  return Array.from({ length: 10 }, (_, index) => ({
    ID: assetID * 100 + index,
    value: Math.round((start + daily * (3 * (index + 1) + Math.sin(index))) * 10) / 10,
    measurementTime: dayFromToday(3 * index - 28) + 7 * HOUR + index * 140,
  }))
}

function seedAssets(demo: Demo) {
  const measurements = new Map<number, DemoMeasurement[]>()
  const assetsIn = (zubID: number, rows: Row[]) =>
    rows.map((row, index) => {
      const asset = toAsset(zubID, row, index)
      const [, type, , meter] = row
      if (meter) measurements.set(asset.ID, readingsOf(asset.ID, meter))
      // The field library belongs to the city hotel, so the resort's appliances get no values.
      if (zubID === ZUB.city && POWER_IN_KW[type]) {
        // Keyed by the asset's field pool, the same key under which the detail route reads them
        // and the save route writes them.
        dataTypesOf(demo).values.set(asset.customFieldPoolID, [
          { customFieldID: FIELD.power, numberValue: POWER_IN_KW[type] },
          { customFieldID: FIELD.safetyTest, dateValue: dayText(-40 - index * 9) },
        ])
      }
      return asset
    })
  return { assets: [...assetsIn(ZUB.city, city), ...assetsIn(ZUB.resort, resort)], measurements }
}

export const assetsOf = defineState((demo) => ({
  ...seedAssets(demo),
  types: seedAssetTypes(),
  /** "<type ID>/<field ID>" of the fields that a type requires. */
  required: new Set([`${assetTypeID(ZUB.city, ASSET_TYPE.boiler)}/${FIELD.power}`]),
  tags: [
    { ID: 1, assetID: 101, code: 'boiler1' },
    { ID: 2, assetID: 111, code: 'watermeter' },
  ],
  /** Shared by new assets, types, readings and tags. */
  lastID: 50_000,
}))
