/*
 * Takes uploads, links, references, crops and removals for the forms of many areas. A form first
 * asks for a ticket, then sends it with each operation, and the changes gather in that ticket
 * until `bindTicket` applies them to the item's pool. Some operations act on stored files or pools
 * at once: renaming, sorting, cropping, forced removal and references added directly to an item.
 * Attachments are copies of the stored file's record, so a change to a file has to be carried to
 * its copies too.
 */
import { randomUUID } from 'node:crypto'
import { adoptPicture } from '../account/picture'
import type { Api, Call } from '../api'
import { addFile, filesOf, type NewFile } from '../files/store'
import { badRequest, refuse, Refusal } from '../refusals'
import { cropPicture } from './crop'
import {
  findAttachments,
  findPool,
  poolsOf,
  ticketsOf,
  toAttachment,
  type Attachment,
  type Ticket,
} from './pools'
import { sampleItemRoutes } from './sampleItem'

/**
 * The spelling differs between areas and is part of the address, as in 'tasks/attachement/add' and
 * 'chat/attachment/add'.
 */
const bases = [
  ...['tasks', 'news', 'ideas', 'handover', 'moments', 'article', 'housekeeping', 'checklist'].map(
    (area) => `${area}/attachement`,
  ),
  'assetManagement/attachment',
  'chat/attachment',
  'user/image',
]

/**
 * The limit itself is still accepted: 26,214,400 bytes pass, one more is refused.
 */
const MAX_FILE_BYTES = 25 * 1024 * 1024

export function uploadRoutes(api: Api): void {
  const { demo } = api

  // Registers one handler under each base and looks up the ticket first, so a handler can rely on
  // having one. Tickets are not bound to a base.
  function onEveryBase(operation: string, handle: (call: Call, ticket: Ticket) => object): void {
    for (const base of bases) {
      api.post(`${base}/${operation}`, (call) => {
        const ticket = ticketsOf(demo).get(call.body.text('ticket'))
        if (!ticket) throw new Refusal(403, { success: false, error: 'invalidTicket' })
        return { success: true, ...handle(call, ticket) }
      })
    }
  }

  // `fields` go into the attachment only and win over the file's own. The stored record does not
  // get them.
  function add(list: Attachment[], file: NewFile, fields: Partial<Attachment> = {}): Attachment {
    const attachment = { ...toAttachment(addFile(demo, file)), ...fields }
    list.push(attachment)
    return attachment
  }

  // Dropping the file from `added` is not enough, as it may already be in the item's pool;
  // `removedIDs` takes it out there on the next save. With `atOnce` it leaves all pools now, not
  // just one item's. The stored file itself stays.
  function remove(ticket: Ticket, IDs: number[], atOnce: boolean): void {
    const stays = ({ ID }: Attachment) => !IDs.includes(ID)
    ticket.added = ticket.added.filter(stays)
    ticket.removedIDs.push(...IDs)
    if (atOnce) for (const pool of poolsOf(demo).values()) pool.attachments = pool.attachments.filter(stays)
  }

  // A request with a `userID` but no attachment ID, or 0, means the member's own picture, which is
  // first adopted into the ticket to get an ID.
  function fileIdOf({ body }: Call, ticket: Ticket): number {
    const isOwnPicture = !body.number('attachementID', 0) && body.has('userID')
    return isOwnPicture ? adoptPicture(demo, body.number('userID'), ticket) : body.number('attachementID')
  }

  function rename({ body }: Call) {
    const { record } = filesOf(demo).get(body.number('attachementID')) ?? refuse('file not found')
    // The record and its copies are separate objects, so each needs the new title.
    for (const copy of [record, ...findAttachments(demo, record.ID)]) copy.title = body.text('name')
    return { success: true }
  }

  // Not registered through `onEveryBase`, which would demand the very ticket that is made here.
  for (const base of bases) {
    api.post(`${base}/getTicket`, ({ body }) => {
      const ticket = randomUUID()
      ticketsOf(demo).set(ticket, {
        added: [],
        removedIDs: [],
        poolID: body.number('poolId', 0) || undefined,
      })
      return { success: true, ticket }
    })
  }

  onEveryBase('add', ({ files }, ticket) => {
    // The upload has to be in the form field called 'file'; others are ignored.
    const file = files.find(({ fieldname }) => fieldname === 'file') ?? badRequest('file is missing')
    if (file.size > MAX_FILE_BYTES) throw new Refusal(413, { success: false })
    // The multipart parser reads the name's UTF-8 bytes as Latin-1.
    const title = Buffer.from(file.originalname, 'latin1').toString()
    return { files: [add(ticket.added, { title, mimeType: file.mimetype, content: file.buffer })] }
  })

  onEveryBase('addRef', ({ body }, ticket) => {
    // An attachment's index is its file ID, so the index can be passed as an ID. The replaced one
    // stays in the item's pool until the save.
    if (body.has('replaceIndex')) remove(ticket, [body.number('replaceIndex')], false)
    const role = body.text('role')
    // If the target item is found, the reference goes straight into its pool and is visible
    // without a save. Otherwise it waits in the ticket.
    const list = findPool(demo, body.record('directlyAddTo'))?.attachments ?? ticket.added
    const fields = { role, item: body.record('item').raw, hidden: Number(body.flag('hidden')) }
    return {
      files: [
        add(
          list,
          { title: body.record('item').text('title', role), mimeType: 'link/internal', content: '' },
          fields,
        ),
      ],
    }
  })

  onEveryBase('addExternalLink', ({ body }, ticket) => {
    const link = body.text('link')
    const file = { title: link, mimeType: 'link/external', content: '' }
    return { files: [add(ticket.added, file, { fileName: link, file_name: link, hash: '' })] }
  })

  onEveryBase('uploadBase64', ({ body }, ticket) => ({
    files: body.records('baseMedia').map((media, position) => {
      const mimeType = `${media.text('type')}/${media.text('format')}`
      // Numbering goes on from what was pasted before: with a `pastedCount` of 2, the first PNG is
      // 'imagePasted3.png'.
      const title = `imagePasted${body.number('pastedCount', 0) + position + 1}.${media.text('format')}`
      // A quotation mark left at the end of the data is cut off before decoding.
      const content = Buffer.from(media.text('baseData').replace(/"$/, ''), 'base64')
      // The client's hash comes back in the signature's field, so it has to serve as the signature.
      return add(ticket.added, { title, mimeType, content, hash: String(media.number('hash')) })
    }),
  }))

  onEveryBase('cropImage', (call, ticket) => {
    const ID = fileIdOf(call, ticket)
    const changes = cropPicture(demo, ID, call.body.record('newPicturePercentages'))
    // The crop has already changed the stored file, so the copies in pools and tickets must get
    // the new name, type and size as well. This does not wait for a save.
    for (const copy of findAttachments(demo, ID)) Object.assign(copy, changes)
    return { new: { ...changes, ID, hash: filesOf(demo).get(ID)?.record.hash } }
  })

  onEveryBase('remove', (call, ticket) => {
    const { body } = call
    // Several files are removed from an item's detail screen, where no save follows.
    if (body.has('indexes')) remove(ticket, body.numbers('indexes'), true)
    else remove(ticket, [fileIdOf(call, ticket)], body.flag('forceRemove'))
    return {}
  })

  sampleItemRoutes(api)

  api.post('attachements/rename', rename)
  api.post('checklist/attachement/rename', rename)

  // Only the name of the order is kept. The attachments are not rearranged, and `embedAttachments`
  // sends the order along with them.
  api.post('attachements/sort', ({ body }) => {
    const pool = poolsOf(demo).get(body.number('attachementPoolID')) ?? refuse('pool not found')
    pool.sort = body.text('sort')
    return { success: true }
  })
}
