import { createElement, replaceInText } from '@/ui/markup/inert'

/** The punctuation after an address belongs to the sentence. */
const WEB_ADDRESS = /(?:https?:\/\/|www\.)\S*[^\s.,;:!?]/g
const PHONE_NUMBER = /(?:^|\s)\+?[\d()\-/\s]{8,}/g
const MIN_PHONE_DIGITS = 8
const NOT_RUNNING_TEXT = 'a, script, style'

/** Turns the phone numbers and web addresses in running text into links. */
export function autoLink(body: HTMLElement): void {
  function phoneLink(text: string) {
    const number = text.replace(/[^\d+]/g, '')
    if (number.length < MIN_PHONE_DIGITS) return undefined
    return createElement(body, 'a', { target: '_blank', href: `tel:${number}` }, text)
  }

  function webLink(text: string) {
    const href = text.startsWith('www.') ? `http://${text}` : text
    return createElement(body, 'a', { target: '_system', class: 'zubColor', href }, text)
  }

  replaceInText(body, PHONE_NUMBER, phoneLink, NOT_RUNNING_TEXT)
  replaceInText(body, WEB_ADDRESS, webLink, NOT_RUNNING_TEXT)
}
