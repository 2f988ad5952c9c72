import { mayLoad } from '@/core/files/fileAddress'
import { apiBase } from '@/core/http/apiBase'
import { RESIZER } from '@/core/http/fitImage'
import { isApiAddress, parseAddress } from '@/core/http/ownAddress'
import { editHtml } from '@/ui/markup/inert'

function withRootForBase(source: string): string {
  const base = apiBase.get()
  return source.startsWith(base) ? `/${source.slice(base.length)}` : source
}

/** The source as a path on the service; null for a picture from elsewhere. */
function rootPathOf(source: string): string | null {
  const path = withRootForBase(source.replace(/^\/dist\/builds\/\d+\//, '/'))
  return path.startsWith('/') ? path.replace(/^\/\//, '/') : null
}

const onServer = (rootPath: string) => apiBase.get() + rootPath.slice(1)

/** Where the picture is to be had in the size shown; null when it states no size. */
function resizeAddress(image: Element, rootPath: string): string | null {
  const [width, height] = ['width', 'height'].map((side) =>
    Math.round(Number(image.getAttribute(side)?.replace(/px$/, '')) * (window.devicePixelRatio || 1)),
  )
  if (!width && !height) return null
  const size = (width ? `width=${width}` : '') + (height ? `&height=${height}` : '')
  return `${apiBase.get()}${RESIZER}?${size}&stretch=1&file=${rootPath.replace('?', '&')}`
}

/**
 * The full-size file behind a resize address, with its signature. That must not follow a file on another host, and what was
 * allowed as a picture must not bring in an address that a text may not load.
 */
export function originalOf(source: string): string {
  const file = source.includes(`/${RESIZER}?`) && /[?&]file=(.*)/s.exec(source)?.[1]
  const original = file && isApiAddress(source) && parseAddress(file.replace('&', '?'))?.href
  return original && isApiAddress(original) && mayLoad(original) ? original : source
}

export function resolveImagesForReading(body: HTMLElement, useProxy: boolean): void {
  for (const image of body.querySelectorAll('img[src]')) {
    const source = image.getAttribute('src') ?? ''
    // The settings of a table of items stand in its picture's address.
    const isForeign = source.startsWith('http://') && !isApiAddress(source)
    const needsProxy = useProxy && isForeign && !image.classList.contains('datatable')
    const path = rootPathOf(needsProxy ? `/proxy.php?q=${encodeURI(source)}` : source)
    if (!path) continue

    const keepsSize =
      image.className.includes('video') ||
      /^[^?]*\.gif(\?|$)|fitImage\.php|\/(placeholder|proxy)\.php/.test(path)
    image.setAttribute('src', (keepsSize ? null : resizeAddress(image, path)) ?? onServer(path))
  }
}

/** Only texts with a source are parsed, so that every other one keeps its exact spelling. */
function editSources(
  html: string | null | undefined,
  edit: (element: Element, source: string) => void,
): string {
  if (!html || !/\ssrc\s*=/i.test(html)) return html ?? ''
  return editHtml(html, (body) => {
    for (const element of body.querySelectorAll('[src]')) edit(element, element.getAttribute('src') ?? '')
  })
}

/** A stored text for the editor: its pictures load from the server in the size shown. May run twice. */
export function imageOptimizer(html: string | null | undefined): string {
  return editSources(html, (image, source) => {
    const path = image.localName === 'img' && rootPathOf(source)
    if (!path) return
    const resized = /fitImage\.php|\/placeholder\.php/.test(path) ? null : resizeAddress(image, path)
    if (resized) image.setAttribute('data-org-src', source)
    image.setAttribute('src', resized ?? onServer(path))
  })
}

/** An edited text in the form that is stored. May run twice. */
export function imageOptimizerUndo(html: string | null | undefined): string {
  return editSources(html, (element, source) => {
    const stored = element.localName === 'img' ? element.getAttribute('data-org-src') : null
    element.setAttribute('src', withRootForBase(stored ?? source))
  })
}
