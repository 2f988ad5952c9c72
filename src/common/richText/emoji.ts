import { apiBase } from '@/core/http/apiBase'
import { emojiImageOptions } from '@/ui/markup/emoticons'
import { createElement, replaceInText } from '@/ui/markup/inert'

const PICTOGRAPH = String.raw`\p{Extended_Pictographic}(?:\uFE0F|\p{Emoji_Modifier})?[\u{E0020}-\u{E007F}]*`
const FLAG = String.raw`\p{Regional_Indicator}{2}`
const KEYCAP = String.raw`[\d#*]\uFE0F?\u20E3`
const EMOJI = new RegExp(`${FLAG}|${KEYCAP}|${PICTOGRAPH}(?:\u200D${PICTOGRAPH})*`, 'gu')

/** The image set keeps the variation selector only in the names of joined emoji. */
function codeOf(emoji: string): string {
  const named = emoji.includes('\u200D') ? emoji : emoji.replaceAll('\uFE0F', '')
  return Array.from(named, (character) => character.codePointAt(0)?.toString(16)).join('-')
}

/** Shows emoji as the service's pictures, alike on every phone. One whose picture does not load is text again. */
export function showEmojiAsImages(root: HTMLElement): void {
  const { size } = emojiImageOptions
  replaceInText(root, EMOJI, (emoji) => {
    const path = emojiImageOptions.callback(codeOf(emoji), { size, ext: '.png' })
    if (!path) return undefined
    const src = apiBase.get() + path.slice(1)
    const image = createElement(root, 'img', { src, alt: emoji, width: String(size), height: String(size) })
    image.addEventListener('error', () => image.replaceWith(emoji))
    return image
  })
}
