import { getFileValidationParams, opensInPlace, withSafeOpening, type FileRef } from '@/core/files/fileLinks'
import { apiBase } from '@/core/http/apiBase'
import { RESIZER } from '@/core/http/fitImage'
import { isApiAddress, parseAddress } from '@/core/http/ownAddress'

/** What a text needs to know of the attachments that it shows or links to. */
export interface TextAttachment extends FileRef {
  role?: string | null
  meta?: { mp4?: string | null; preview?: string | null } | null
}

/** These scripts of the server pass a part of their address on to another host, so their addresses get no signature. */
const FORWARDING_SCRIPTS = /placeholder\.php|proxy\.php/

const nameOf = (file: TextAttachment) => file.file_name ?? file.fileName ?? ''

/** A path on the service in one spelling, without the build's folder that an old text may name. */
function plainPath(path: string): string {
  const rooted = `/${path.replace(/\?.*/s, '')}`.replace(/^\/+(dist\/builds\/\d+\/)?/, '/')
  try {
    return decodeURIComponent(rooted)
  } catch {
    return rooted
  }
}

/** The file that an address leads to, be it through the server's resizer. */
function pathOfFile({ pathname, searchParams }: URL): string | undefined {
  if (!pathname.endsWith(`/${RESIZER}`)) return plainPath(pathname)
  const [file, ...others] = searchParams.getAll('file')
  const resized = file && !others.length && isApiAddress(file) ? parseAddress(file) : null
  return resized ? plainPath(resized.pathname) : undefined
}

/** An uploaded video and its preview differ in the ending alone. */
const withoutMediaEnding = (path: string) => path.replace(/\.(mp4|jpg)$/, '')

function isFileOf(path: string, file: TextAttachment): boolean {
  return [nameOf(file), file.meta?.mp4, file.meta?.preview].some(
    (name) => name && withoutMediaEnding(plainPath(name)) === withoutMediaEnding(path),
  )
}

export function withoutSessionHash(text: string): string {
  return text.replace(/&(?:amp;)?SI=[\da-z]+/g, '')
}

function withoutSignature(query: string, { ID }: FileRef): string {
  return withoutSessionHash(query).replace(
    /([?&])h=-?[\da-f]+&i=(\d+)(&?)/g,
    (signature, before: string, id: string, after: string) =>
      id === String(ID) ? after && before : signature,
  )
}

function withViewerHints(address: string, file: TextAttachment): string {
  const { title, role } = file
  if (!title || role !== 'attachement') return address
  const shown = address.includes('noDownload') || !opensInPlace(file, nameOf(file)) ? '' : '&noDownload'
  return address + shown + (address.includes('title=') ? '' : `&title=${encodeURIComponent(title)}`)
}

/**
 * The address of one of the attachments with this session's signature, in the parsed form that was checked: the page
 * could read the written one differently. Any other address stays as it is.
 */
function sign(address: string, attachments: readonly TextAttachment[], forReading: boolean): string {
  const url = parseAddress(address)
  const path = url && pathOfFile(url)
  const file = path && attachments.find((attachment) => isFileOf(path, attachment))
  if (!url || !file) return path?.startsWith('/uploads/') ? withSafeOpening(address) : address

  const isRooted = isApiAddress(url.href) && !address.startsWith(url.origin)
  const bare = withSafeOpening(
    (isRooted ? '' : url.origin) + url.pathname + withoutSignature(url.search, file),
    file,
  )
  const signature = FORWARDING_SCRIPTS.test(bare) ? '' : getFileValidationParams(file, bare)
  if (!signature) return address
  return (forReading ? withViewerHints(bare + signature, file) : bare + signature) + url.hash
}

export function signAttachments(
  body: HTMLElement,
  attachments: readonly TextAttachment[],
  purpose: 'reading' | 'editing',
): void {
  for (const name of ['src', 'href']) {
    for (const element of body.querySelectorAll(`[${name}]`)) {
      element.setAttribute(name, sign(element.getAttribute(name) ?? '', attachments, purpose === 'reading'))
    }
  }
}

/** The signed address of a file, or of its preview where that is wanted and there is one. */
export function imageSec(
  file: TextAttachment | null | undefined,
  { withBase = false, preview = false } = {},
): string {
  if (!file) {
    console.warn('imageSec: there is no file')
    return ''
  }
  const name = preview && file.meta?.preview ? file.meta.preview : nameOf(file)
  return (withBase ? apiBase.get() : '') + name + getFileValidationParams(file, name)
}
