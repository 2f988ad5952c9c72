import { isApiAddress, parseAddress } from '@/core/http/ownAddress'
import { setting } from '@/platform/settings'
import { createElement, editHtml, parseInert, replaceInText } from '@/ui/markup/inert'

/** Up to the last letter or digit, so that a full stop or "!" stays outside. The end of a web address is none. */
const HASHTAG = /(?<![\p{L}\p{N}_/])#[^<,\s]*[\p{L}\p{N}_]/gu

const VIDEO_ID = /^[\w-]{11}$/
const WEB_ADDRESS = /https?:\/\/[\p{L}\p{N}]\S*/iu

/** The text with its hashtags in bold. */
export function withBoldHashtags(html: string): string {
  if (!html.includes('#')) return html
  return editHtml(html, (body) => {
    replaceInText(body, HASHTAG, (hashtag) => createElement(body, 'b', {}, hashtag), 'script, style, a')
  })
}

/** What the member reads, word by word. */
function wordsOf(html: string): string[] {
  const body = parseInert(html)
  for (const block of body.querySelectorAll('br, p, div, li, td, h1, h2, h3')) block.after(' ')
  return body.textContent.split(/\s+/)
}

function videoIDOf(word: string): string | undefined {
  const shortHost = `${setting('VITE_YOUTUBE_SHORT_HOST')}/`
  const markers = [...word.matchAll(/embed\/|watch\?v=|&v=|v\/|u\/\w\//g)].map(
    ({ 0: marker, index }) => index + marker.length,
  )
  const afterShortHost = word.lastIndexOf(shortHost)
  if (afterShortHost >= 0) markers.push(afterShortHost + shortHost.length)
  if (!markers.length) return undefined
  const ID = word.slice(Math.max(...markers)).split(/[#&?<]/)[0] ?? ''
  return VIDEO_ID.test(ID) ? ID : undefined
}

export interface MomentLinks {
  /** The last video that the text links to, by its ID on the platform. */
  videoID?: string
  /** The last other web page, in a text without a video. */
  externalLink?: string
}

/** Names both, so that a change of the text also takes a former link away. */
export function linksIn(html: string): MomentLinks {
  const words = wordsOf(html)
  const videoID = words.map(videoIDOf).findLast(Boolean)
  if (videoID) return { videoID, externalLink: undefined }
  const addresses = words.map((word) => WEB_ADDRESS.exec(word)?.[0])
  const externalLink = addresses.findLast((address) => address && !address.includes('youtube'))
  return { videoID: undefined, externalLink }
}

/** Whether the picture is one of the app's own, such as an emoticon. */
function isOwnPicture(address: string): boolean {
  return isApiAddress(address) && Boolean(parseAddress(address)?.pathname.startsWith('/images/'))
}

/** The text without pictures from elsewhere: photos belong to the moment's attachments. */
export function withoutForeignPictures(html: string): string {
  if (!/<img\b/i.test(html)) return html
  return editHtml(html, (body) => {
    for (const image of body.querySelectorAll('img')) {
      if (!isOwnPicture(image.getAttribute('src') ?? '')) image.remove()
    }
  })
}

/** Whether there is more than empty paragraphs and line breaks. */
export function hasText(html: string): boolean {
  return html.replace(/<\/?(p|div)(\s[^>]*)?>|<br\s*\/?>|&nbsp;/gi, '').trim() !== ''
}
