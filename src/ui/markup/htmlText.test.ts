/*
 * Pins down how markup is searched for images, decoded, stripped and freed of a link, and which
 * emoji codes become pictures.
 */
import { expect, test } from 'vitest'
import { emojiImageOptions } from './emoticons'
import { decodeHtmlEntities, htmlHasImage, removeLinks, stripHtmlTags } from './htmlText'

const smiley = '<img src="/images/emoticons/smile.png">'
const emoji = '<img src="/images/tw-emoticons/20/1f600.png">'

test('emoticons count as images only on request', () => {
  expect(htmlHasImage(`<p>${smiley}${emoji}</p>`)).toBe(false)
  expect(htmlHasImage(smiley, true)).toBe(true)
  // The second image is no emoticon, so it counts without the request, capitals in its tag or not.
  expect(htmlHasImage(`${smiley}<IMG src="leak.jpg">`)).toBe(true)
})

test('decoding keeps tags and leading blanks', () => {
  // The closing tag stays as it is, and the entity behind it is still decoded.
  expect(decodeHtmlEntities(' R&amp;D &#8364; </textarea><b>&uuml;</b>')).toBe(' R&D € </textarea><b>ü</b>')
})

test('stripping can keep the classic emoticons', () => {
  const html = `<p> <b>Done</b> ${smiley}${emoji}</p>`
  expect(stripHtmlTags(html)).toBe('Done')
  // Only the classic picture stays; the emoji goes even so.
  expect(stripHtmlTags(html, true)).toBe(`Done ${smiley}`)
})

test('only the first link is unwrapped', () => {
  // `abbr` also starts with an "a" but is no link.
  expect(removeLinks('<abbr>FO</abbr> <A href="1">one</A> <a href="2">two</a>')).toBe(
    '<abbr>FO</abbr> one <a href="2">two</a>',
  )
})

test('the copyright sign stays text', () => {
  const options = { size: 20, ext: '.png' }
  expect(emojiImageOptions.callback('a9', options)).toBe(false)
  expect(emojiImageOptions.callback('1f600', options)).toBe('/images/tw-emoticons/20/1f600.png')
})
