/*
 * Sends real clicks through the document, where one listener shows a title as a toast and the
 * following click ends it.
 */
import { expect, it, onTestFinished } from 'vitest'
import { showTappedTitle } from './tappedTitle'
import { toast } from './toast'

it.each([
  ['<time title="28.12.2026 17:59"><i id="tapped"></i></time>', '28.12.2026 17:59'],
  ['<b title="Open"><button><i id="tapped"></i></button></b>', undefined],
  ['<p class="prose"><img id="tapped" title="leak.png"></p>', undefined],
  ['<i id="tapped" title=""></i>', undefined],
])('a tap in %s tells %s until the next tap', (html, expected) => {
  // The listener sits on the document, so the click has to bubble up from an element that is in
  // the page.
  document.body.replaceChildren(document.createRange().createContextualFragment(html))
  document.addEventListener('click', showTappedTitle)
  onTestFinished(() => document.removeEventListener('click', showTappedTitle))
  document.getElementById('tapped')?.click()
  expect(toast.current?.text).toBe(expected)
  // The body has no title, so this tap only hides.
  document.body.click()
  expect(toast.current).toBeUndefined()
})
