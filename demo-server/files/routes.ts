/*
 * Serves uploads, drawn pictures, zipped attachments and two small style sheets. File addresses,
 * whether direct or wrapped in the scaling address, meet in sendFile, which cleans the path and
 * picks the sender by its prefix. Uploads need a signature, while other pictures go out without
 * one.
 */
import type { Api, OpenCall } from '../api'
import { memberOf } from '../hotel/hotel'
import { refuse, Refusal } from '../refusals'
import { sessionsOf } from '../session/sessions'
import type { Demo } from '../state'
import { drawPicture, isMotif } from './pictures'
import { filesOf } from './store'
import { zip } from './zip'

/**
 * Returns the error instead of throwing it, so that `throw` stands at the call and the compiler
 * knows that the code after it has a value.
 */
const notFound = () => new Refusal(404, { success: false, error: 'file not found' })

function sendPicture(path: string, { response }: OpenCall): void {
  // For "images/user/male.png" the folder is "user" and the label "male", which draws a portrait.
  // A path that does not match leaves the folder empty and ends as not found.
  const [, folder = '', label = ''] = /^images\/(\w+)\/(.+)\.\w+$/.exec(path) ?? []
  // The pictures of members who have none of their own, and the logos of partners.
  const motif = { user: 'portrait', api: 'logo' }[folder] ?? folder
  if (!isMotif(motif)) throw notFound()
  response.type('svg').set('Cache-Control', 'max-age=3600').send(drawPicture(motif, label))
}

function sendUpload(demo: Demo, path: string, { query, response }: OpenCall): void {
  // A path without an ID becomes NaN, which finds no file.
  const file = filesOf(demo).get(Number(/^uploads\/f\/(\d+)\//.exec(path)?.[1]))
  // The whole path must match, not just the ID: a right number with a wrong name is not found.
  if (!file || ![file.record.fileName, file.record.meta?.preview].includes(path)) throw notFound()

  const { ID, hash, title, mimeType } = file.record
  const hasSession = [...sessionsOf(demo).values()].some((session) => session.hash === query.text('SI', ''))
  // The fallbacks keep a missing part from raising a bad request. File IDs start at 1, so 0
  // matches none.
  if (!hasSession || query.text('h', '') !== hash || query.number('i', 0) !== ID) {
    throw new Refusal(403, { success: false, error: 'invalid signature' })
  }

  // Past the checks above, another path can only be the preview of a video, for which a drawing is
  // sent.
  if (path !== file.record.fileName) {
    response.type('svg').send(drawPicture('outdoors', title))
    return
  }
  // Looks for the bare key, since "?noDownload" has an empty value and has() would say no.
  if (!('noDownload' in query.raw)) response.attachment(query.text('title', title))
  response.type(mimeType).send(file.content)
}

/** A member's own picture needs no signature. */
function sendMemberPicture(demo: Demo, path: string, { response }: OpenCall): void {
  // Takes the first number in the path as the file's ID.
  const file = filesOf(demo).get(Number(/\d+/.exec(path)?.[0]))
  if (!file) throw notFound()
  response.type(file.record.mimeType).send(file.content)
}

export function fileRoutes(api: Api): void {
  /** Open, because an image or a viewer cannot send headers: the signature stands in for them. */
  function sendFile(address: string, call: OpenCall): void {
    // Removes the origin, leading slashes and all from the first "?" or "&". So
    // "/images/user/male.png&v=1" becomes "images/user/male.png".
    const path = address.replace(/^(https?:\/\/[^/]+)?\/*/, '').replace(/[?&].*/, '')
    // An uploaded drawing may hold a script, and is served from the app's own origin.
    call.response.set({ 'Content-Security-Policy': "script-src 'none'", 'X-Content-Type-Options': 'nosniff' })
    if (path.startsWith('uploads/')) sendUpload(api.demo, path, call)
    else if (path.startsWith('images/member/')) sendMemberPicture(api.demo, path, call)
    else sendPicture(path, call)
  }

  api.open.get('uploads/*path', (call) => sendFile(call.request.path, call))
  api.open.get('images/*path', (call) => sendFile(call.request.path, call))

  // The real server scales the picture. Here the browser does.
  api.open.get('components/default/ressourceServer/fitImage.php', (call) =>
    sendFile(call.query.text('file'), call),
  )

  // One unknown ID refuses the whole request before anything is sent.
  api.post('attachements/zipped', ({ body, response }) => {
    const files = body
      .numbers('attachements')
      .map((ID) => filesOf(api.demo).get(ID) ?? refuse('file not found'))
    response.type('zip').send(zip(files.map(({ record, content }) => ({ name: record.title, content }))))
  })

  api.get('zub/remote_style', ({ query, response }) => {
    const { record } = memberOf(api.demo, query.number('user_id'))
    response.type('css').send(`/* The styles of zub ${record.homezubID}. */`)
  })

  api.open.get('css/custom/mobile.:name', ({ response }) =>
    response.type('css').send('.prose h1 { font-family: serif }'),
  )
}
