/*
 * Replaces the pictures that stand for videos in a text with something to play, or with a notice.
 * Uploaded videos are wrapped together with a click area that holds the address of the `.mp4`, and
 * this has to happen before the text is signed, so that the new address is signed too. Platform
 * videos are recognised by the host of their thumbnail and become links if the rules allow it.
 * Both passes change the given body in place.
 */
import { toAbsolute } from '@/core/files/fileLinks'
import { parseAddress } from '@/core/http/ownAddress'
import { t } from '@/i18n/lang'
import { toList, type WireList } from '@/lib/wire'
import { setting } from '@/platform/settings'
import { createElement } from '@/ui/markup/inert'
import restrictedVideoPlay from './restrictedVideoPlay.svg?inline'

export interface VideoRules {
  embeddedVideosAllowed?: WireList<string>
  products?: readonly string[]
}

function playSign(image: Element, tag: 'div' | 'span'): HTMLElement {
  const sign = createElement(image, 'span', { class: 'playVideo', 'aria-hidden': 'true' }, '\u25BA')
  return createElement(image, tag, { class: 'videoOverlay' }, sign)
}

/** An uploaded video stands in a text as its preview picture, which lies beside it under the same name. */
export function wrapUploadedVideos(body: HTMLElement): void {
  for (const image of body.querySelectorAll('img[class="video"]')) {
    // `/uploads/f/9/c.jpg?i=9` gives the name `uploads/f/9/c` and the query `?i=9`, which both the
    // video and the preview receive.
    const [, name, query = ''] = /^\/?([^?]*)\.jpg(\?.*)?$/s.exec(image.getAttribute('src') ?? '') ?? []
    if (!name) continue
    const address = toAbsolute(name)
    // A missing width counts as 0 and "100%" as NaN; either way the wrapper gets no style.
    const width = Number(image.getAttribute('width'))
    const wrapper = createElement(
      image,
      'div',
      { style: width ? `width:${width}px;` : null, class: 'videoWrapper' },
      playSign(image, 'div'),
      createElement(image, 'div', { class: 'videoClickOverlay', href: `${address}.mp4${query}` }),
    )
    image.setAttribute('src', `${address}.jpg${query}`)
    image.setAttribute('alt', image.getAttribute('alt') ?? '')
    // The wrapper must take the picture's place first. Once the picture were inside it,
    // `replaceWith` would try to put the wrapper into itself and throw.
    image.replaceWith(wrapper)
    wrapper.append(image)
  }
}

function linkToVideo(image: Element, href: string): void {
  const link = createElement(
    image,
    'a',
    {
      class: 'videoWrapper',
      target: '_system',
      style: 'display:inline-block',
      href,
      'aria-label': t('Play video', 'mobileApp'),
    },
    playSign(image, 'span'),
  )
  image.replaceWith(link)
  // The link says what it is. In place of a thumbnail that does not load, the ID would mean nothing to anybody.
  image.setAttribute('alt', '')
  link.append(image)
}

function showNotice(image: Element, text: string): void {
  image.replaceWith(
    createElement(image, 'img', { class: 'videoNotice', src: restrictedVideoPlay, alt: '' }),
    createElement(image, 'p', { class: 'text-muted text-small' }, text),
  )
}

/**
 * As a function, it looks the text up when a notice is shown, not when the module loads.
 */
const notAllowed = () =>
  t(
    'Due to embedded video settings, this video cannot be played at the moment. Contact your admin for more info.',
    'admin',
  )

const notBooked = () =>
  t(
    'Due to deactivation of the Clypp function, this video cannot be played at the moment. Contact your Customer Success Manager for more info.',
    'admin',
  )

/** A platform's video stands in a text as its thumbnail, with the video's ID in `alt`. */
export function linkPlatformVideos(body: HTMLElement, rules: VideoRules): void {
  // A missing list allows no platform, so thumbnails then turn into notices.
  const allowed = toList(rules.embeddedVideosAllowed)
  const { products = [] } = rules
  for (const image of body.querySelectorAll('img[src]')) {
    const url = parseAddress(image.getAttribute('src') ?? '')
    // The ID is encoded because it goes into an address: `x"1` becomes `x%221`. An empty `alt`
    // leads to a notice instead of a link.
    const id = encodeURIComponent(image.getAttribute('alt') ?? '')

    if (url?.host === setting('VITE_YOUTUBE_THUMBNAIL_HOST') && /^\/vi\/[^/]+\/0\.jpg$/.test(url.pathname)) {
      if (id && allowed.includes('youtube'))
        linkToVideo(image, `https://${setting('VITE_YOUTUBE_HOST')}/watch?v=${id}`)
      else showNotice(image, notAllowed())
    } else if (url?.host === setting('VITE_CLYPP_THUMBNAIL_HOST')) {
      if (!products.includes('clypp')) showNotice(image, notBooked())
      else if (id && allowed.includes('clypp'))
        linkToVideo(image, `https://${setting('VITE_CLYPP_HOST')}/embed/video/${id}`)
      else showNotice(image, notAllowed())
    }
  }
}
