import { expect, it } from 'vitest'
import { showTappedTitle } from './tappedTitle'
import { toast } from './toast'

it.each([
  ['<time title="28.12.2026 17:59"><i id="tapped"></i></time>', '28.12.2026 17:59'],
  ['<b title="Open"><button><i id="tapped"></i></button></b>', undefined],
  ['<p class="prose"><img id="tapped" title="leak.png"></p>', undefined],
  ['<i id="tapped" title=""></i>', undefined],
])('a tap in %s tells %s', (html, expected) => {
  toast.hide()
  document.body.replaceChildren(document.createRange().createContextualFragment(html))
  document.addEventListener('click', showTappedTitle, { once: true })
  document.getElementById('tapped')?.click()
  expect(toast.current?.text).toBe(expected)
})
