/*
 * Registers the routes for listing, showing, saving and deleting assets, and passes the same api
 * on to the routes for types, readings, imports and tags. Stored assets are turned into their wire
 * form on the way out, while a request body is first turned into a full set of asset fields that
 * serves both creating and editing. Saving then binds uploaded attachments and stores custom
 * values, which lie outside the asset and are reached by its pool IDs. Assets are also registered
 * as items with their own visibility check.
 */
import type { WireAsset } from '@/common/assets/assetRecord'
import type { Api, Call } from '../api'
import type { Fields } from '../fields'
import { memberOf, zubIDsOf } from '../hotel/hotel'
import { isInDays } from '../housekeeping/days'
import { housekeepingOf } from '../housekeeping/state'
import { workToWire } from '../housekeeping/toWire'
import { registerItems } from '../items/registry'
import { pageOf } from '../paging'
import { badRequest } from '../refusals'
import { tasksOf } from '../tasks/store'
import { dataTypesOf, storeCustomValues } from '../types/dataTypes'
import { attachmentsOf, bindTicket, createPool, embedAttachments, ticketsOf } from '../uploads/pools'
import { assetFor, mayOnAssets, requireRight } from './access'
import { importRoutes } from './importRoutes'
import { DATES, listAssets } from './listing'
import { measurementRoutes } from './measurementRoutes'
import { COUNTER_TYPES, counterOf, newAsset, STATUSES, statusToWire, type DemoAsset } from './model'
import { assetsOf } from './seed'
import { assetTagRoutes } from './tagRoutes'
import { assetTypeRoutes } from './typeRoutes'

const TEXTS = ['description', 'supplier', 'make', 'model', 'serialNumber', 'measurementType', ...DATES]

/**
 * The two single recipients become one list, the person first. An absent or zero ID adds no entry.
 */
function toEntry(asset: DemoAsset): WireAsset {
  const { recipient, recipientGroup, status } = asset
  return {
    ...asset,
    ...statusToWire(status),
    recipientList: [
      ...(recipient ? [{ ID: recipient }] : []),
      ...(recipientGroup ? [{ ID: recipientGroup, meta: {}, isPublic: 1 }] : []),
    ],
  }
}

/**
 * Fields that the request leaves out come back as empty text, 0, 1 or null, not as missing. An
 * edit assigns the whole result, so it overwrites the old values with these defaults; a client
 * must send the full form.
 */
function contentOf(body: Fields) {
  const basic = body.record('basicData')
  // Null keeps "not given" apart from an amount of 0.
  const amount = (name: string) => (basic.has(name) ? basic.number(name) : null)
  const status = body.list('status').map(String)
  // An asset must keep at least one status, so an empty list is refused too.
  if (!basic.has('name') || !status.length) badRequest('name and status are required')
  return {
    ...Object.fromEntries(TEXTS.map((name) => [name, basic.text(name, '')])),
    ...counterOf(basic.number('counterTypeUnitID', 0)),
    name: basic.text('name'),
    status,
    assetTypeID: body.number('assetTypeID'),
    locationID: basic.number('locationID', 0),
    meta: { locExtra: body.record('meta').text('locExtra', '') },
    recipient: body.number('recipient', 0),
    recipientGroup: body.number('groupRecipient', 0),
    purchaseCost: amount('purchaseCost'),
    counterValue: amount('counterValue'),
    counterFactor: basic.number('counterFactor', 1),
    decimalCount: basic.number('decimalCount'),
    disableShrinkingValues: basic.number('disableShrinkingValues'),
  }
}

export function assetRoutes(api: Api): void {
  const { demo } = api
  const state = () => assetsOf(demo)
  const worksOf = (assetID: number) =>
    housekeepingOf(demo).works.filter(({ unit }) => unit.asset?.ID === assetID)

  // The right to write is checked before an ID is drawn. The new asset joins the list last, so a
  // refusal on the way, for instance over the replaced asset, leaves no half-made asset behind.
  function create({ body, userID }: Call): DemoAsset {
    const zubID = body.number('zubID')
    requireRight(demo, userID, zubID, 'write')
    const asset = newAsset({ ID: ++state().lastID, zubID, createrID: userID, ...contentOf(body) })
    // This replaces the whole status list: an asset that was both in use and defective is then
    // just replaced.
    if (body.has('replacedAssetID'))
      assetFor(demo, userID, body.number('replacedAssetID')).status = ['replaced']
    // A copy's ticket was issued for the pool of its source.
    const sourcePoolID = ticketsOf(demo).get(body.text('ticket', ''))?.poolID
    // The new asset gets a pool of its own, filled from the source's attachments, so the two do
    // not share one pool ID. This must happen before the save route binds the ticket, because that
    // step starts from this pool.
    asset.poolID = createPool(demo, attachmentsOf(demo, sourcePoolID))
    state().assets.push(asset)
    return asset
  }

  api.get('assetManagement/listConfiguration', () => ({
    success: true,
    assetConfiguration: { amStatus: STATUSES, counterTypeUnits: COUNTER_TYPES },
  }))

  api.post('assetManagement/assets', ({ body, userID }) => {
    const zubIDs = zubIDsOf(memberOf(demo, userID))
    // Assets of other zubs are dropped before paging, so that pages are cut from what the member
    // may see.
    const { entries, ...paging } = pageOf(
      listAssets(demo, body).filter(({ zubID }) => zubIDs.includes(zubID)),
      body,
    )
    return { success: true, assets: entries.map(toEntry), ...paging }
  })

  api.post('assetManagement/detail', ({ body, userID }) => {
    const asset = assetFor(demo, userID, body.number('assetID'))
    // Attachments and custom values are looked up by pool ID, and the two flags are worked out
    // from the works and tasks that point to this asset. None of this is stored on the asset
    // itself.
    const assets = {
      ...toEntry(asset),
      ...embedAttachments(demo, asset.poolID),
      customFieldValuesList: dataTypesOf(demo).values.get(asset.customFieldPoolID) ?? [],
      hasPPMWork: worksOf(asset.ID).length > 0,
      hasRepair: tasksOf(demo).some(({ assetID }) => assetID === asset.ID),
    }
    return { success: true, assets }
  })

  api.post('assetManagement/save', (call) => {
    const { body, userID } = call
    // Object.assign changes the stored asset in place, so the ID, the creator and the creation
    // time survive an edit.
    const asset = body.has('assetID')
      ? Object.assign(assetFor(demo, userID, body.number('assetID'), 'edit'), contentOf(body))
      : create(call)
    asset.poolID = bindTicket(demo, body.text('ticket', ''), asset.poolID)
    // Without this key the stored values stay. An empty list is still passed on, so the two cases
    // differ.
    if ('customFieldsValues' in body.raw)
      storeCustomValues(demo, asset.customFieldPoolID, body.records('customFieldsValues'))
    return { success: true, asset: toEntry(asset) }
  })

  api.post('assetManagement/deleteAsset/:ID', ({ params, userID }) => {
    const asset = assetFor(demo, userID, params.number('ID'), 'delete')
    // The list is replaced by a new array, so code must read it through state() each time and not
    // hold on to an old one.
    state().assets = state().assets.filter((other) => other !== asset)
    return { success: true }
  })

  api.post('assetManagement/workPerWorkUnit', ({ body, userID }) => {
    const works = worksOf(assetFor(demo, userID, body.number('objID')).ID)
    const inPeriod = works.filter(({ day }) => isInDays(day, body, 'minDate', 'maxDate'))
    return { success: true, work: inPeriod.map((work) => workToWire(demo, work)) }
  })

  // Passed as a function because deleting replaces the array; a list taken here would go stale.
  registerItems(demo, () =>
    state().assets.map(({ ID, zubID, name, description, createrID, createTime }) => ({
      itemType: 'amAsset',
      itemID: ID,
      zubID,
      createTime,
      title: name,
      text: description,
      authorID: createrID,
      // Rights are looked up for the user who asks, at the time of asking, not once at
      // registration.
      isVisibleTo: (userID: number) => mayOnAssets(demo, userID, zubID, 'read'),
    })),
  )

  for (const addRoutes of [assetTypeRoutes, measurementRoutes, importRoutes, assetTagRoutes]) addRoutes(api)
}
