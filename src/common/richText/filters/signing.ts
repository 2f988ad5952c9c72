import { getFileValidationParams, type FileRef } from '@/core/files/fileLinks'
import { apiBase } from '@/core/http/apiBase'
import { isApiAddress, parseAddress } from '@/core/http/ownAddress'

/** What a text needs to know of the attachments that it shows or links to. */
export interface TextAttachment extends FileRef {
  role?: string | null
  meta?: { mp4?: string | null; preview?: string | null } | null
}

/** Both pass a part of their address on to another host, which must never be a signature. */
const FORWARDING_SCRIPTS = /placeholder\.php|proxy\.php/

const nameOf = (file: TextAttachment) => file.file_name ?? file.fileName ?? ''

function decoded(path: string): string {
  try {
    return decodeURI(path)
  } catch {
    return path
  }
}

function pathOfFile(address: string): string {
  const url = parseAddress(address)
  const resized = url?.pathname.endsWith('/fitImage.php') && url.searchParams.get('file')
  if (!resized) return decoded(url?.pathname ?? '')
  return isApiAddress(resized) ? pathOfFile(resized) : ''
}

function findAttachment(address: string, attachments: readonly TextAttachment[]): TextAttachment | undefined {
  if (FORWARDING_SCRIPTS.test(address)) return undefined
  const path = pathOfFile(address)
  return attachments.find((file) =>
    [nameOf(file).replace(/\.(mp4|jpg)$/, ''), file.meta?.mp4, file.meta?.preview]
      .map((name) => name?.replace(/\?.*/s, ''))
      .some((name) => name && path.includes(decoded(name))),
  )
}

export function withoutSessionHash(text: string): string {
  return text.replace(/&(?:amp;)?SI=[\da-z]+/g, '')
}

function withoutSignature(address: string, { ID }: FileRef): string {
  return withoutSessionHash(address).replace(
    /([?&])h=-?[\da-f]+&i=(\d+)(&?)/g,
    (signature, before: string, id: string, after: string) =>
      id === String(ID) ? after && before : signature,
  )
}

function withViewerHints(address: string, { title, role }: TextAttachment): string {
  if (!title || role !== 'attachement') return address
  const shown = address.includes('noDownload') ? '' : '&noDownload'
  return address + shown + (address.includes('title=') ? '' : `&title=${encodeURIComponent(title)}`)
}

/** The address of one of the attachments with this session's signature. Any other address stays as it is. */
function sign(address: string, attachments: readonly TextAttachment[], forReading: boolean): string {
  const file = findAttachment(address, attachments)
  if (!file) return address
  const [target = '', fragment = ''] = address.split(/(#.*)/s)
  const bare = withoutSignature(target, file)
  const signature = getFileValidationParams(file, bare)
  if (!signature) return address
  return (forReading ? withViewerHints(bare + signature, file) : bare + signature) + fragment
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
export function imageSec(file: TextAttachment | null | undefined, withBase = false, preview = false): string {
  if (!file) {
    console.warn('imageSec: there is no file')
    return ''
  }
  const name = preview && file.meta?.preview ? file.meta.preview : nameOf(file)
  return (withBase ? apiBase.get() : '') + name + getFileValidationParams(file, name)
}
