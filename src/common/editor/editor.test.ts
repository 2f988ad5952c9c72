/*
 * Pins down how the editor's text changes form: finding and writing mentions, storing, cutting the
 * blank end and turning markup into lines. Each table pairs an input with its exact result, so a
 * change in spacing or escaping shows at once.
 */
import { expect, test } from 'vitest'
import { htmlToLines, toStored, withoutBlankEnd } from './content'
import { zubs } from '@/core/zubs/zubs'
import { findMention, mentionHtml, withoutStrangers } from './mentions/mention'

// The last "@" counts, hence start 7 in the third row. Spaces around the query are trimmed, and a
// comma or no-break space after the name ends the mention.
test.each([
  ['Hello @a', { query: 'a', start: 6 }],
  ['@Anna Ad ', { query: 'Anna Ad', start: 0 }],
  ['@x mail@example', { query: 'example', start: 7 }],
  ['@  ', undefined],
  ['@Anna, please', undefined],
  ['@Anna\u00A0please', undefined],
])('the mention at the end of "%s"', (text, mention) => {
  expect(findMention(text)).toEqual(mention)
})

test('a name in a mention is text', () => {
  expect(mentionHtml({ ID: 3, homezubID: 1, name: '<i>A & B' })).toBe(
    '<a href="/user/show/3">@&lt;i&gt;A &amp; B</a>&nbsp;',
  )
})

test('in another zub, those whom it does not know are only named', () => {
  const counts = { userCount: 1, externalUserCount: 0, userStatesCount: {} }
  const groups = { 4: { ID: 4, zubID: 5, name: 'Spa', isPublic: 1, ...counts } }
  const users = { 3: { ID: 3, name: 'Ana', homezubID: 5, isActivated: 1 } }
  // Zub 5 knows only member 3 and group 4, which makes 7 and 8 strangers below. The link to the
  // news is no mention and stays.
  zubs.set({ 5: { ID: 5, name: '', products: [], users, groups } })
  const known =
    '<a href="/user/show/3">@Ana</a> <a href="#!/user?groupID=4">@Spa</a> <a href="/news">news</a>'
  expect(withoutStrangers(known, 5)).toBe(known)
  const strangers = '<p><a href="/user/show/7">@Tom</a>, <a href="#!/user?groupID=8">@Bar</a></p>'
  expect(withoutStrangers(strangers, 5)).toBe('<p>@Tom, @Bar</p>')
})

test.each([
  ['<p><br></p>', ''],
  ['<br>', ''],
  ['<p></p><p>a</p>', '<p>a</p>'],
  ['<a href="/a?h=1&amp;i=2&amp;SI=abc9">a</a>', '<a href="/a?h=1&amp;i=2">a</a>'],
  ['<p><img src="https://app.quivora.example/a.png"></p>', '<p><img src="/a.png"></p>'],
])('%s is stored as "%s"', (html, stored) => {
  expect(toStored(html)).toBe(stored)
})

// Blank lines between words stay. The cut also reaches into the last element, as with the breaks
// after "c", and a picture counts as content.
test.each([
  ['<p>a</p><p><br></p><p>b</p><p><br></p><p>&nbsp;</p>', '<p>a</p><p><br></p><p>b</p>'],
  ['a<br><br>b<div>c<br><br></div><br>', 'a<br><br>b<div>c</div>'],
  ['<p>a</p><p><img src="/a.png"><br></p>', '<p>a</p><p><img src="/a.png"></p>'],
])('%s without its blank end', (html, text) => {
  expect(withoutBlankEnd(html)).toBe(text)
})

// The end of a block ends a line, the last one too. A break right before it adds no second line,
// so `<div><br></div>` gives one blank line.
test.each([
  ['<p>a</p><p>b</p>', 'a\nb\n'],
  ['a<div>b</div><div><br></div><div>c</div>', 'a\nb\n\nc\n'],
  ['a &lt; b<br>c', 'a < b\nc'],
])('%s as plain text', (html, text) => {
  expect(htmlToLines(html)).toBe(text)
})
