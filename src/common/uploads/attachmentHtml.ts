/*
 * Builds the HTML by which a text shows or links a file, and corrects that HTML when the file
 * moves or goes. Attribute values and link texts are escaped as the tags are written, so callers
 * pass raw titles and addresses. Later changes find a file by the address in the text, not by an
 * element they remember.
 */
import { opensInPlace } from '@/core/files/fileLinks'
import { escapehtml } from '@/lib/text'
import { toNumber } from '@/lib/wire'
import { editHtml } from '@/ui/markup/inert'
import { leadsTo, pathOf, signedPath, type AttachmentRecord } from '../attachments/attachmentRecord'

const MAX_WIDTH = 500

/**
 * Falsy values drop the whole attribute: a width of `false`, 0 or `undefined` leaves no trace in
 * the tag. Values are escaped here, names are not.
 */
function startTag(name: string, attributes: Record<string, string | number | false | undefined>): string {
  const written = Object.entries(attributes).map(([key, value]) =>
    value ? ` ${key}="${escapehtml(String(value))}"` : '',
  )
  return `<${name}${written.join('')}>`
}

/**
 * A width of 800 gives 500, while 500 or an unknown width gives `false` and so no attribute.
 */
const widthOf = ({ meta }: AttachmentRecord) => toNumber(meta?.width) > MAX_WIDTH && MAX_WIDTH

function videoHtml(record: AttachmentRecord): string {
  const { preview = '', width, height } = record.meta ?? {}
  return startTag('img', { class: 'video', src: `/${signedPath(record, preview)}`, width, height })
}

/** The markup for a file that the member puts into a text. Its address carries the title. */
export function getHtmlForInsertion(record: AttachmentRecord, keepDownload = false): string {
  if (record.role === 'video') return videoHtml(record)
  const { title } = record
  const path = pathOf(record)
  const query = `${path.includes('?') ? '&' : '?'}title=${encodeURIComponent(title)}`
  const address = `/${signedPath(record, path + query)}`
  if (record.role !== 'attachement') {
    return startTag('img', { src: address, width: widthOf(record), title, alt: title })
  }

  const isShown = !keepDownload && opensInPlace(record)
  // `&` is enough here, as the title has already put a query into the address.
  const href = isShown ? `${address}&noDownload` : address
  return `${startTag('a', { href, target: '_blank' })}${escapehtml(title)}</a>`
}

/** A text that shows a file, after the file has got another address. */
export function withMovedFile(html: string, former: AttachmentRecord, record: AttachmentRecord): string {
  const path = pathOf(former)
  // Replacing an empty text would insert the new path between all characters.
  if (!path) return html
  const signature = ({ hash, ID }: AttachmentRecord) => `h=${hash}&i=${ID}`
  const escaped = (address: string) => address.replaceAll('&', '&amp;')
  // Markup may hold an address raw or escaped, so `h=x&i=7` is also looked for as `h=x&amp;i=7`.
  const move = (text: string, from: string, to: string) =>
    from.includes('&')
      ? text.replaceAll(from, to).replaceAll(escaped(from), escaped(to))
      : text.replaceAll(from, to)
  return move(move(html, path, pathOf(record)), signature(former), signature(record))
}

/** A text that shows a file, after the file has gone. */
export function withoutFile(html: string, record: AttachmentRecord): string {
  if (!leadsTo(html, record)) return html
  return editHtml(html, (body) => {
    // The list from `querySelectorAll` is static, so removing an element doesn't make the loop
    // skip the next.
    for (const element of body.querySelectorAll('img, a')) {
      const address = element.getAttribute('src') ?? element.getAttribute('href') ?? ''
      if (leadsTo(address, record)) element.remove()
    }
  })
}

/** The markup for a pasted file. */
export function getHtmlOfAttachement(record: AttachmentRecord): string {
  if (record.role === 'video') return videoHtml(record)
  const address = `/${signedPath(record)}`
  return record.role === 'attachement'
    ? `${startTag('a', { href: address })}${escapehtml(record.title)}</a>`
    : startTag('img', { src: address, width: widthOf(record), alt: record.title })
}
