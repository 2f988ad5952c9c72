/*
 * Compares the exact string that `sanitizeHtml` returns with what is expected: samples that must
 * pass untouched, samples that must lose a part, and samples whose addresses the load rule bars.
 * That rule is module state, so the test that replaces it also puts back one that allows
 * everything. The last test reads markup as text instead, through `htmlToText`.
 */
import { expect, it } from 'vitest'
import { htmlToText } from './inert'
import { setLoadRule } from './loadRule'
import { sanitizeHtml } from './sanitize'

it.each([
  '<p style="color:red" class="note">Hello</p>',
  '<a href="tel:+4930123" target="_blank" name="desk">Call</a>',
  '<a href="#!/user/detail/12">Mara</a>',
  '<img src="data:image/png;base64,AAAA" data-org-src="uploads/a.png">',
  '<div class="videoClickOverlay" href="/uploads/a.mp4" style="position:absolute"></div>',
  '<table><tbody><tr><td bgcolor="#ff0">1</td></tr></tbody></table>',
])('keeps %s', (html) => {
  expect(sanitizeHtml(html)).toBe(html)
})

// A style is written anew only when a property is taken out of it, hence the blank and semicolon
// in `color: red;` here, while `color:red` above stays as typed.
it.each([
  ['<img src="a.png" onerror="run()"><script>run()</script>', '<img src="a.png">'],
  ['<a href=" javascript:run()">x</a><div href="javascript:run()"></div>', '<a>x</a><div></div>'],
  ['<a href="data:text/html,x">x</a>', '<a>x</a>'],
  ['<iframe src="https://evil.test"></iframe><svg onload="run()"></svg>', ''],
  ['<form action="https://evil.test"><input name="pin"><button>Go</button></form>', 'Go'],
  ['<p>a</p><style>header{display:none}</style>', '<p>a</p>'],
  ['<p id="container" popover>a</p><label for="v-1">b</label>', '<p>a</p><label>b</label>'],
  ['<p style="position:fixed;color:red">a</p>', '<p style="color: red;">a</p>'],
])('disarms %s', (html, safe) => {
  expect(sanitizeHtml(html)).toBe(safe)
})

it('loads nothing by itself that the app bars, and keeps the address of a picture for an edit', () => {
  setLoadRule((address) => !/^[/\\]delete/.test(address))
  const barred = [
    '<img src="/delete/1">',
    '<video poster="/delete/1" src="/delete/1"><source src="/delete/1" srcset="/delete/1 2x"></video>',
    '<table background="/delete/1"></table>',
    '<p style="color: red; background: url(/delete/1)">a</p>',
    '<p style="--a: url(/delete/1); background: var(--a)">a</p>',
  ]
  // The address may survive in `data-org-src`, which loads nothing, so that attribute is cut out
  // before the search. The second argument of `expect` names the failing sample.
  for (const html of barred)
    expect(sanitizeHtml(html).replaceAll('data-org-src="/delete/1"', ''), html).not.toContain('delete')
  expect(sanitizeHtml('<img src="/delete/1">')).toBe('<img src="" data-org-src="/delete/1">')

  // The same rule is still in force: a permitted address passes through the property check and
  // leaves the style unchanged.
  const allowed = '<p style="background-image: url(&quot;/a.png&quot;);"><img src="/a.png"></p>'
  expect(sanitizeHtml(allowed)).toBe(allowed)
  setLoadRule(() => true)
})

it('reads the text of markup', () => {
  expect(htmlToText('<style>p{}</style><b>R&amp;D</b> &lt;3')).toBe('R&D <3')
})
