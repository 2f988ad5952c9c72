/*
 * Seeds a sample rich text and the articles that its live table can list. The text's files are
 * added to the store first, because its links contain their hashes and IDs. The same files then
 * form the pool that the gallery routes read attachments from and bind new uploads to.
 */
import { addFile, addPicture, type FileRecord } from '../files/store'
import { GROUP, USER } from '../hotel/ids'
import { memberOf } from '../hotel/hotel'
import { defineState } from '../state'
import { createPool } from '../uploads/pools'

/** What a text's live tables can list, with the values of each meta type. */
export const listedArticles = [
  { ID: 3, title: 'Pool water checks', meta: { 1: ['spa', 'safety'], 2: ['SOP-12'], 3: ['Quarterly'] } },
  { ID: 4, title: 'Fire drill', meta: { 1: ['safety'], 2: ['SOP-3'], 3: ['Yearly'] } },
  { ID: 5, title: 'Lost property', meta: { 1: ['guests'], 2: ['SOP-21'], 3: ['Yearly'] } },
]

/**
 * The ampersand is escaped because the result is placed in an HTML attribute; a parser turns it
 * back into a plain one.
 */
const stored = ({ hash, ID }: FileRecord, path: string) => `/${path}?h=${hash}&amp;i=${ID}`

/** The gallery's text, as the desktop client writes one. */
export const sampleTextOf = defineState((demo) => {
  // The photo, video and plan must exist before `html` is put together, and each must also be in
  // the pool at the end to be listed as an attachment.
  const photo = addPicture(demo, 'Suite 401')
  const video = addFile(demo, { title: 'tour.mp4', mimeType: 'video/mp4', content: '' })
  const plan = addFile(demo, { title: 'Floor plan.txt', mimeType: 'text/plain', content: 'Fourth floor' })
  // Makes one table row: the tag td with "402" and "12" gives `<tr><td>402</td><td>12</td></tr>`.
  // Texts are inserted as they are, so they must already be valid HTML.
  const cells = (tag: string, ...texts: string[]) =>
    `<tr>${texts.map((text) => `<${tag}>${text}</${tag}>`).join('')}</tr>`

  // The pieces are joined without a separator, so any space between them has to be written inside
  // a string. Together they cover mentions of a member and a group, styled text, a wide table,
  // media, a bare web address and phone number, a live table and an embedded page. The last two
  // are images whose `src` carries their settings.
  const html = [
    '<h2>Renovation of the fourth floor</h2>',
    `<p><a href="/user/show/${USER.technician}">@${memberOf(demo, USER.technician).record.name}</a>&nbsp;and `,
    `<a href="#!/user?groupID=${GROUP.housekeeping}" class="group" style="background: #d3f8e2; color: #11603a">@Housekeeping</a>&nbsp;`,
    'please <span style="color: rgb(189, 36, 36); font-weight: bold;">keep the corridor free</span> 👍</p>',
    '<table class="frames"><tbody>',
    cells('td', 'Room', 'Trade', 'Days', 'Contractor', 'Responsible', 'Remarks'),
    cells('td', '402', 'Painting', '12', 'Farbwerk', 'Maintenance', 'Ventilate'),
    cells('td', '401', 'Plumbing', '3', 'Aquafix', 'Maintenance', 'Urgent'),
    '</tbody></table>',
    `<p><img src="${stored(photo, photo.fileName)}" width="500" title="Suite 401" alt="Suite 401"></p>`,
    `<p><img class="video" src="${stored(video, video.meta?.preview ?? '')}" width="320" height="240" alt="Tour"></p>`,
    `<p>See the <a href="${stored(plan, plan.fileName)}">floor plan</a> or www.farbwerk.example, or call +49 30 1234567</p>`,
    '<p><img class="datatable" src="/images/room/Table.svg?c|%25title,2,3&amp;f|safety" alt="Procedures"></p>',
    '<p><img class="iframe" src="/placeholder.php?src=https://plans.example/floor/4" width="400" height="200" alt="Plan"></p>',
    '<p>Thank you</p>',
  ].join('')
  // The text can be replaced later, but `poolID` stays, so saved versions go on using this pool.
  return { html, poolID: createPool(demo, [photo, video, plan]) }
})
