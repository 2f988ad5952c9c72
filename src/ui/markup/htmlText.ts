import { isEmoticonUrl } from './emoticons'
import { parseInert } from './inert'

export function htmlHasImage(html: string | null | undefined, includeEmoticons = false): boolean {
  return [...parseInert(html ?? '').querySelectorAll('img')].some(
    (image) => includeEmoticons || !isEmoticonUrl(image.getAttribute('src')),
  )
}

/** Decodes character references and leaves tags as they are. The result is text, never markup. */
export function decodeHtmlEntities(text: string): string {
  return parseInert(text.replaceAll('<', '&lt;')).textContent
}

const EMOTICON_TAG = /^<img[^>]*\ssrc="[^"]*\/emoticons[^"]*"/i

/**
 * Drops the tags, for a one-line preview. The result is still markup and no safer than the input: show it through
 * the sanitising component, or as text after `decodeHtmlEntities`.
 */
export function stripHtmlTags(html: string | null | undefined, keepEmoticons = false): string {
  return (html ?? '')
    .replace(/<[^>]+>/g, (tag) => (keepEmoticons && EMOTICON_TAG.test(tag) ? tag : ''))
    .trim()
}

/** Unwraps the first link and keeps its text; later links stay. */
export function removeLinks(html: string): string {
  return html.replace(/<a\b[^>]*>/i, '').replace(/<\/a>/i, '')
}
