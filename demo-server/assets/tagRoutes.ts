/*
 * Registers the routes that list, create, delete and export the smart tags of assets. A tag is a
 * short code tied to an asset, and its QR code is drawn from that code on request and not stored.
 * The ZIP export takes two calls: the first builds the archive and returns an ID, and the second
 * fetches it by that ID.
 */
import { randomUUID } from 'node:crypto'
import { renderSVG } from 'uqr'
import type { Api } from '../api'
import { pdf } from '../files/pdf'
import { zip } from '../files/zip'
import { refuse } from '../refusals'
import { assetFor } from './access'
import { assetsOf } from './seed'

const TAG_HOST = process.env.VITE_SMART_TAG_HOST ?? 'tag.vessup.example'

const qrCodeOf = (code: string) => renderSVG(`https://${TAG_HOST}/${code}`)

export function assetTagRoutes(api: Api): void {
  const { demo } = api
  const state = () => assetsOf(demo)
  // Held in memory for as long as these routes are registered, so an archive cannot be fetched
  // after a restart.
  const archives = new Map<string, Buffer>()
  // An unknown ID is refused here, so callers can use the result without a check.
  const tagOf = (tagID: number) => state().tags.find(({ ID }) => ID === tagID) ?? refuse('tag not found')

  api.post('mobileTags/listTagsByObject', ({ body, userID }) => {
    const asset = assetFor(demo, userID, body.number('objID'))
    return { success: true, listTags: state().tags.filter(({ assetID }) => assetID === asset.ID) }
  })

  api.post('mobileTags/createTagByObject', ({ body, userID }) => {
    const asset = assetFor(demo, userID, body.number('objID'), 'edit')
    // The first 8 characters of a UUID are hexadecimal digits, which need no escaping in an
    // address or a file name.
    state().tags.push({ ID: ++state().lastID, assetID: asset.ID, code: randomUUID().slice(0, 8) })
    return { success: true }
  })

  api.post('mobileTags/deleteTag/:ID', ({ params, userID }) => {
    // The request names just the tag, so its asset must be found first to check the right to edit.
    const tag = tagOf(params.number('ID'))
    assetFor(demo, userID, tag.assetID, 'edit')
    state().tags = state().tags.filter((other) => other !== tag)
    return { success: true }
  })

  api.get('mobileTags/getQRCode/:ID', ({ params, response }) => {
    response.type('svg').send(qrCodeOf(tagOf(params.number('ID')).code))
  })

  api.post('mobileTags/exportZIP', ({ body }) => {
    const requestID = randomUUID()
    // Codes are resolved before anything is stored: one unknown tag refuses the whole export.
    const codes = body.numbers('tagData').map((ID) => tagOf(ID).code)
    archives.set(
      requestID,
      zip(codes.map((code) => ({ name: `${code}.svg`, content: Buffer.from(qrCodeOf(code)) }))),
    )
    return { success: true, requestID }
  })

  // Both are open, because a viewer cannot send the session's headers.
  api.open.get('uploads/zip/:name.zip', ({ params, response }) => {
    response.type('zip').send(archives.get(params.text('name')) ?? refuse('archive not found'))
  })

  api.open.get('mobileTags/exportPDF/:zubID/1/1/0/0/:tags', ({ params, response }) => {
    // The tags come as one comma-separated path segment: "1,2" prints two lines, in that order.
    const lines = params
      .text('tags')
      .split(',')
      .map((entry) => `Smart tag ${tagOf(parseInt(entry)).code}`)
    response.type('pdf').send(pdf(lines, { fontSize: 14, isLandscape: false }))
  })
}
