import { ajax } from '@/core/http/ajax'
import { apiBase } from '@/core/http/apiBase'
import { isApiAddress, parseAddress } from '@/core/http/ownAddress'
import { zubHosts } from '@/core/zubs/zubHosts'
import { decodeLeniently } from '@/lib/addressPieces'
import type { WireNumber } from '@/lib/wire'

/** What addressing needs of an attachment. */
export interface FileRef {
  ID: WireNumber
  /** The file's signature. A file without one needs none. */
  hash?: string | null
  mimeType?: string | null
  /** The server path, usually with a query; read before `file_name`. */
  fileName?: string | null
  file_name?: string | null
  title?: string | null
}

export function toAbsolute(address: string): string {
  return /^https?:\/\//i.test(address) ? address : apiBase.get() + address
}

/**
 * The signature holds the session's hash, so it goes only to the API server and the member's zubs, and there only to where
 * that server itself is asked, or to https on its usual port: others could listen in.
 */
function maySign(address: string): boolean {
  if (isApiAddress(address)) return true
  const url = parseAddress(address)
  if (!url || !zubHosts().includes(url.hostname)) return false
  const api = new URL(apiBase.get())
  return [api, { protocol: 'https:', port: '' }].some(
    ({ protocol, port }) => url.protocol === protocol && url.port === port,
  )
}

/** A fit-image address has its file's "?" percent-encoded, so that counts too. */
const querySeparator = (address: string) => (/\?|%3f/i.test(address) ? '&' : '?')

function canBeDecoded(address: string): boolean {
  try {
    decodeURIComponent(address)
    return true
  } catch {
    console.error('Error parsing url:', address)
    return false
  }
}

/** The signature query to append to a file's address; "" where the address gets none. */
export function getFileValidationParams(file: FileRef, address: string): string {
  if (!file.hash || !maySign(address) || !canBeDecoded(address)) return ''
  const sessionHash = ajax.getSIHash()
  return `${querySeparator(address)}h=${file.hash}&i=${file.ID}${sessionHash && `&SI=${sessionHash}`}`
}

function encodeBaseName(path: string): string {
  const end = path.includes('?') ? path.lastIndexOf('?') : path.length
  const start = path.lastIndexOf('/', end) + 1
  return path.slice(0, start) + encodeURIComponent(path.slice(start, end)) + path.slice(end)
}

function withoutSignature(address: string, file: FileRef): string {
  return address
    .replace(/h=[\da-f]+&(?:amp;)?i=(\d+)/g, (signature, id) => (id === String(file.ID) ? '' : signature))
    .replace(/&(?:amp;)?SI=[\da-z]+/g, '')
}

/**
 * Whether a file may open in the browser instead of being downloaded. A web page or an SVG may hold a script, which would run
 * with the reader's session.
 */
export function opensInPlace({ mimeType }: Pick<FileRef, 'mimeType'>, address = ''): boolean {
  if (mimeType) return /^(application\/pdf|image\/(?!svg)[\w.+-]+)$/i.test(mimeType)
  return /\.(pdf|png|jpe?g|gif|webp)$/i.test(address.replace(/[?#].*/s, ''))
}

/** A link to a file as others have written it, without the "noDownload" that such a file must not have. */
export function withSafeOpening(address: string, file: Pick<FileRef, 'mimeType'> = {}): string {
  const [path = '', ...query] = address.split(/[?&]/)
  if (!query.length || opensInPlace(file, path)) return address
  const kept = query.filter((part) => !/nodownload/i.test(decodeLeniently(part.replace(/=.*/s, ''))))
  return kept.length === query.length ? address : [path, kept.join('&')].filter(Boolean).join('?')
}

/** The full, signed address of a file. The server shows a picture or PDF in place, unless it is `forDownload`. */
export function getFileLink(file: FileRef, forDownload = false): string {
  const isShown = !forDownload && opensInPlace(file)
  let address = encodeBaseName([file.fileName, file.file_name].find(Boolean) ?? '')
  if (isShown) address += `${querySeparator(address)}noDownload`
  if (file.title)
    address += `${address.includes('?') || isShown ? '&' : '?'}title=${encodeURIComponent(file.title)}`
  address = withoutSignature(toAbsolute(address), file)
  return address + getFileValidationParams(file, address)
}
