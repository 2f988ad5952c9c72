/*
 * Checks how stored texts are changed for reading and for the editor, by comparing the addresses
 * that come out. Most reading cases pass markup through `richText` with the sample attachments and
 * read one attribute back, so they cover signing, resizing, links and videos in the order in which
 * `richText` runs them. The remaining cases call `originalOf`, `imageSec` and the editor's pair of
 * functions directly. The expected addresses depend on the pixel ratio and session hash that are
 * set before each test.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { ajax } from '@/core/http/ajax'
import { parseInert } from '@/ui/markup/inert'
import { imageOptimizer, imageOptimizerUndo, originalOf } from './images'
import { richText } from './richText'
import { imageSec, type TextAttachment } from './signing'

const BASE = 'https://app.quivora.example/'
const FIT = `${BASE}components/default/ressourceServer/fitImage.php?`

const photo = { ID: 7, hash: 'abc1', fileName: 'uploads/f/7/a.jpg', role: 'image' }
/**
 * Signing compares the role with exactly this spelling; with another one, the link would get no
 * title.
 */
const plan = { ID: 8, hash: 'def2', file_name: 'uploads/f/8/b.pdf', role: 'attachement', title: 'A "B" & C' }
const video = { ID: 9, hash: 'fed3', fileName: 'uploads/f/9/c.mp4', meta: { preview: 'uploads/f/9/c.jpg' } }
const files: TextAttachment[] = [photo, plan, video]

/**
 * Parsing the result again decodes the attributes, so `&amp;` in the markup compares as a plain
 * `&`. Values come in document order.
 */
function valuesOf(html: string, attribute: string) {
  return [...parseInert(html).querySelectorAll(`[${attribute}]`)].map((node) => node.getAttribute(attribute))
}

beforeEach(() => {
  // A ratio of 2 doubles the stated sizes, so a width of 250 asks the resizer for 500.
  vi.stubGlobal('devicePixelRatio', 2)
  ajax.setSIHash('s3cret')
})

describe('reading', () => {
  // With a height alone, the query starts with `&height=20`, because that part brings its own
  // ampersand. A width of "100%" is not a number and counts as no size, so the picture keeps its
  // full address. In the last case the old `h` and `i` go because 7 is the ID of the matching
  // file.
  test.each([
    ['src="/uploads/x.jpg?title=x" width="250"', `${FIT}width=500&stretch=1&file=/uploads/x.jpg&title=x`],
    ['src="/dist/builds/12/x.png" height="10"', `${FIT}&height=20&stretch=1&file=/x.png`],
    ['src="/uploads/x.gif?v=1" width="250"', `${BASE}uploads/x.gif?v=1`],
    ['src="/uploads/x.jpg" width="100%"', `${BASE}uploads/x.jpg`],
    ['src="https://far.test/x.jpg" width="250"', 'https://far.test/x.jpg'],
    ['src="http://far.test/x y.jpg" width="250"', `${BASE}proxy.php?q=http://far.test/x%20y.jpg`],
    [
      'src="/uploads/f/7/a.jpg?h=0ff&amp;i=7&amp;SI=old&amp;title=x"',
      `${BASE}uploads/f/7/a.jpg?title=x&h=abc1&i=7&SI=s3cret`,
    ],
  ])('the picture %s', (attributes, address) => {
    expect(valuesOf(richText(`<img ${attributes}>`, files, { hasHTTPImageFeature: 1 }), 'src')).toEqual([
      address,
    ])
  })

  test('a link to a file is signed and carries its title', () => {
    // The old signature is cut out before the new one is added; the hints for the viewer come
    // last.
    expect(valuesOf(richText('<a href="/uploads/f/8/b.pdf?h=0&i=8">b</a>', files, {}), 'href')).toEqual([
      '/uploads/f/8/b.pdf?h=def2&i=8&SI=s3cret&noDownload&title=A%20%22B%22%20%26%20C',
    ])
  })

  test('a link to a page that was attached never opens it in the browser', () => {
    const page = { ...plan, file_name: 'uploads/f/8/b.html', mimeType: 'text/html' }
    // The second file is not among the attachments. It gets no signature, but as an upload it
    // still loses `noDownload`.
    const links =
      '<a href="/uploads/f/8/b.html?noDownload&h=0&i=8">b</a><a href="/uploads/f/6/c.html?noDownload">c</a>'
    expect(valuesOf(richText(links, [page], {}), 'href')).toEqual([
      expect.stringMatching(/^\/uploads\/f\/8\/b\.html\?h=def2&i=8&SI=s3cret&title=/),
      '/uploads/f/6/c.html',
    ])
  })

  // These addresses contain the path of a known attachment, but lead to another host, to a script
  // that forwards, or to a resizer with two `file` values. The tab in `pro\txy.php` disappears
  // when the address is parsed, so the script's name has to be looked for in the parsed form.
  test.each([
    'https://evil.test/uploads/f/7/a.jpg',
    '//evil.test/uploads/f/7/a.jpg',
    '/\\evil.test/uploads/f/7/a.jpg',
    'https&#58;//evil.test/uploads/f/7/a.jpg',
    'https://app.quivora.example@evil.test/uploads/f/7/a.jpg',
    '/redirect?to=https://evil.test/uploads/f/7/a.jpg',
    '/uploads/f/7/a.jpg?x=/placeholder.php?src=https://evil.test/',
    '/uploads/f/7/a.jpg/placeholder&SI=a.php?src=https://evil.test/',
    '/uploads/f/7/a.jpg/pro\txy.php?q=https://evil.test/',
    'https:evil.test/uploads/f/7/a.jpg',
    `${FIT}file=https://evil.test/uploads/f/7/a.jpg`,
    `${FIT}file=/uploads/f/7/a.jpg&file=https://evil.test/`,
  ])('%s gets no signature', (address) => {
    // The address stands in both `href` and `src`, and searching the whole output for the hash
    // covers both.
    expect(richText(`<a href="${address}"><img src="${address}"></a>`, files, {})).not.toContain('s3cret')
  })

  // Browsers expose named form fields as properties of the form, and named images as properties of
  // the document, where they hide built-in methods. A link that is still made shows that the text
  // was walked regardless.
  test.each([
    '<form><input name="closest">www.a.test</form>',
    '<form><form><input name="childNodes"><i name="remove">www.a.test</i></form>',
    '<img name="createTreeWalker"><img name="createElement">www.a.test',
  ])('names in the markup disturb nothing: %s', (html) => {
    expect(valuesOf(richText(html, [], {}), 'href')).toEqual(['http://www.a.test'])
  })

  test('the viewer gets the signed original', () => {
    // The first `&` after the file's path becomes `?` again, so the signature returns to the
    // file's own query.
    expect(originalOf(`${FIT}width=5&stretch=1&file=/uploads/a.jpg&h=1&SI=s`)).toBe(
      `${BASE}uploads/a.jpg?h=1&SI=s`,
    )
  })

  // The first names a file on another host, the others a path on the service that is no file.
  // `originalOf` then returns its source unchanged.
  test.each([
    `${FIT}file=//evil.test/uploads/a.jpg&SI=s`,
    `${FIT}width=5#&file=/article/delete/10`,
    `${BASE}images/a.gif?x=/components/default/ressourceServer/fitImage.php?&file=/article/delete/10`,
  ])('the viewer gets nothing but a file of the service from %s', (source) => {
    expect(originalOf(source)).toBe(source)
  })

  // The date leaves exactly 8 digits and becomes a phone link, while "12 - 14 / 16" leaves 6 and
  // does not. Text inside an existing link is left alone.
  test.each([
    ['Call +49 (30) 123-4567', ['tel:+49301234567']],
    ['2026-12-24', ['tel:20261224']],
    ['Rooms 12 - 14 / 16', []],
    ['See www.a.test/x?y=1&amp;z, or https://b.test.', ['http://www.a.test/x?y=1&z', 'https://b.test']],
    ['https://a.test/"onclick="x', ['https://a.test/"onclick="x']],
    ['<a href="/x">www.a.test 030 12345678</a>', ['/x']],
  ])('links in %s', (text, links) => {
    expect(valuesOf(richText(text, [], {}), 'href')).toEqual(links)
  })

  test('an uploaded video plays from beside its signed preview', () => {
    const html = richText(
      '<img class="video" src="/uploads/f/9/c.jpg?h=0&i=9" width="320" height="180">',
      files,
      {},
    )
    // Both addresses match the same attachment, as `.mp4` and `.jpg` endings are ignored in the
    // comparison. The class keeps the preview from being resized despite its width.
    expect(valuesOf(html, 'href')).toEqual([`${BASE}uploads/f/9/c.mp4?h=fed3&i=9&SI=s3cret`])
    expect(valuesOf(html, 'src')).toEqual([`${BASE}uploads/f/9/c.jpg?h=fed3&i=9&SI=s3cret`])
  })

  const youtube = '<img src="https://img.youtube.com/vi/x/0.jpg" alt="x&quot;1" />'
  const clypp = '<img src="https://thumbnails.clypp.example/x.jpg" alt="42" />'
  // The list of allowed platforms may also arrive as an object with numbered keys. For Clypp, the
  // missing product is reported before the embed setting is looked at.
  test.each([
    [youtube, { embeddedVideosAllowed: { 0: 'youtube' } }, 'href="https://www.youtube.com/watch?v=x%221"'],
    [youtube, { embeddedVideosAllowed: ['clypp'] }, 'Due to embedded video settings'],
    [clypp, { embeddedVideosAllowed: ['clypp'], products: ['clypp'] }, '.example/embed/video/42"'],
    [clypp, { embeddedVideosAllowed: ['clypp'] }, 'Due to deactivation of the Clypp function'],
    [clypp, { products: ['clypp'] }, 'Due to embedded video settings'],
  ])('the thumbnail %s under %o', (thumbnail, rules, shown) => {
    expect(richText(thumbnail, [], rules)).toContain(shown)
  })

  test('a huge text is signed but not searched for links', () => {
    // The filler pushes the text past `HUGE_TEXT`. Signing runs outside that check, so the picture
    // is signed but keeps its path without the base.
    const html = richText(`<img src="/uploads/f/7/a.jpg"> www.a.test ${'x'.repeat(500_000)}`, files, {})
    expect(valuesOf(html, 'src')).toEqual(['/uploads/f/7/a.jpg?h=abc1&i=7&SI=s3cret'])
    expect(valuesOf(html, 'href')).toEqual([])
  })
})

test('a text comes back from the editor as it was stored, however often it was prepared', () => {
  const once = imageOptimizer('<img src="/a.jpg?h=1&amp;i=2" width="50"><img src="/b.jpg">')
  // The width of 50 is doubled to 100. The second picture states no size, so it just gets the
  // base.
  expect(valuesOf(once, 'src')).toEqual([`${FIT}width=100&stretch=1&file=/a.jpg&h=1&i=2`, `${BASE}b.jpg`])
  expect(imageOptimizer(once)).toBe(once)
  // The first source comes back from `data-org-src`, which stays in the markup; the second by
  // taking the base off.
  expect(imageOptimizerUndo(once)).toBe(
    '<img src="/a.jpg?h=1&amp;i=2" width="50" data-org-src="/a.jpg?h=1&amp;i=2"><img src="/b.jpg">',
  )
  // Without a source the text is not parsed, which would have escaped `<` and `&`.
  expect(imageOptimizerUndo('a < b & c')).toBe('a < b & c')
})

test("a file's address can name its preview", () => {
  expect(imageSec(video, { withBase: true, preview: true })).toBe(
    `${BASE}uploads/f/9/c.jpg?h=fed3&i=9&SI=s3cret`,
  )
  // The photo has no preview, so its own name is used.
  expect(imageSec(photo, { preview: true })).toBe('uploads/f/7/a.jpg?h=abc1&i=7&SI=s3cret')
})
