import { isUploadAddress } from '@/core/files/fileAddress'
import { ajax } from '@/core/http/ajax'
import { isApiAddress, isOwnAddress, parseAddress } from '@/core/http/ownAddress'
import { zubHosts } from '@/core/zubs/zubHosts'
import { htmlOf } from '@/ui/markup/editable'
import { parseInert } from '@/ui/markup/inert'
import { HUGE_TEXT } from '../../richText/filters/richText'
import { imageSec } from '../../richText/filters/signing'
import type { UploadApi } from '../../uploads/uploads'

/** A host that does not answer must not hold the paste back for ever. */
const FETCH_LIMIT_MS = 15_000

const addressAttribute = (element: Element) => (element.localName === 'a' ? 'href' : 'src')

/** Every picture but the service's static ones, and every link to an attachment of the service. */
function candidateUrl(element: Element): URL | undefined {
  const url = parseAddress(element.getAttribute(addressAttribute(element)) ?? '')
  if (!url || !['http:', 'https:'].includes(url.protocol)) return undefined
  const isOurs = isOwnAddress(url.href, zubHosts())
  const isCandidate =
    element.localName === 'a'
      ? isOurs && isUploadAddress(url) && url.searchParams.has('i') && url.searchParams.has('h')
      : !(isOurs && url.pathname.includes('/images/'))
  return isCandidate ? url : undefined
}

/** The session goes along only for files: a pasted address must not act in the member's name. */
async function fetchContent(url: URL): Promise<Blob> {
  const { href } = url
  const signal = AbortSignal.timeout(FETCH_LIMIT_MS)
  if (isApiAddress(href) && isUploadAddress(url)) {
    return ajax<Blob>(href, { responseType: 'blob', signal, redirect: 'error' }).get(false)
  }
  const response = await fetch(href, { credentials: 'omit', referrerPolicy: 'no-referrer', signal })
  if (!response.ok) throw new Error(`The file was refused with ${response.status}`)
  return response.blob()
}

async function fetchFile(url: URL, isPicture: boolean): Promise<File> {
  const content = await fetchContent(url)
  if (isPicture && !content.type.startsWith('image/')) throw new Error(`No picture, but ${content.type}`)
  const { searchParams, pathname } = url
  const name = searchParams.get('title') ?? (searchParams.get('file') ?? pathname).replace(/.*\//s, '')
  return new File([content], name, { type: content.type })
}

/**
 * Makes the pictures and attachment links of pasted markup attachments of this text, since its readers may have
 * no right to the originals. One that cannot be fetched or uploaded keeps its address.
 */
export async function handlePasteHtmlImages(html: string, uploadApi?: UploadApi): Promise<string> {
  if (!uploadApi || html.length > HUGE_TEXT) return html
  const body = parseInert(html)

  const elements = [...body.querySelectorAll('img[src], a[href]')]
  const files = await Promise.all(
    elements.map(async (element) => {
      const url = candidateUrl(element)
      return url && (await fetchFile(url, element.localName === 'img').catch(() => undefined))
    }),
  )

  await Promise.allSettled(
    elements.map(async (element, index) => {
      const file = files[index]
      if (!file) return
      const record = await uploadApi.doUpload(file)
      element.setAttribute(
        addressAttribute(element),
        `/${imageSec(record, { preview: record.role === 'video' })}`,
      )
      // It would bring the old address back when the text is stored.
      element.removeAttribute('data-org-src')
    }),
  )
  return htmlOf(body)
}
