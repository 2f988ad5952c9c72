import { expect, it } from 'vitest'
import { previewAddress } from '@/common/attachments/attachmentRecord'
import { user } from '@/core/session/user'
import { toMoment } from './momentRecord'
import { hasText, linksIn, withBoldHashtags, withoutForeignPictures } from './momentText'

it.each([
  ['<p>#sun and #sun!</p>', '<p><b>#sun</b> and <b>#sun</b>!</p>'],
  ['a#b #, # c', 'a#b #, # c'],
  ['#Küche #spaß', '<b>#Küche</b> <b>#spaß</b>'],
  ['https://hotel.example/#rooms', 'https://hotel.example/#rooms'],
])('shows the hashtags of %s', (text, shown) => {
  expect(withBoldHashtags(text)).toBe(shown)
})

const watch = 'https://www.youtube.com/watch?v='

it.each([
  [`<p>${watch}abcdefghijk&amp;t=4</p><p>https://youtu.be/ABC-EF_HIJK</p>`, { videoID: 'ABC-EF_HIJK' }],
  [`<a href="${watch}abcdefghijk">${watch}abcdefghijk</a> https://hotel.example`, { videoID: 'abcdefghijk' }],
  // Neither of the wrong length, nor anything that could leave the thumbnail's address.
  [`${watch}abcdefghij ${watch}abcdefghijkl ${watch}a"onload=x`, {}],
  ['<b>(https://a.example/x</b> and see:http://b.example/y', { externalLink: 'http://b.example/y' }],
  ['javascript:alert("https://") ftp://c.example', {}],
])('finds what %s links to', (text, links) => {
  expect(linksIn(text)).toEqual(links)
})

it('keeps only the pictures of the app itself', () => {
  const emoticon = '<img src="/images/tw-emoticons/20/1f600.png">'
  const foreign = '<img src="https://evil.example/images/track.png"><img src="/uploads/images/1.png">'
  expect(withoutForeignPictures(`<p>Hi ${emoticon}${foreign}</p>`)).toBe(`<p>Hi ${emoticon}</p>`)
  expect(['<p></p><div><br /></div>', '<p>&nbsp;</p>', `<p>${emoticon}</p>`].map(hasText)).toEqual([
    false,
    false,
    true,
  ])
})

it('reads a moment in each of its forms, and signs previews for the own server only', () => {
  const preview = { ID: 5, title: '', role: 'attachement', mimeType: 'link/external', hash: 'ab' }
  const moment = toMoment({
    ID: '7',
    zubID: '1',
    attachements: { 5: { ...preview, meta: { image: 'https://evil.example/a.png' } } },
    commentsClosed: '1',
    commentCount: '2',
    currentUserRights: [],
    roles: [{ objID: String(user.get().ID), roles: 'commenter,ignorer' }],
  })
  expect(moment).toMatchObject({ ID: 7, text: '', media: [], commentsClosed: true, commentCount: 2 })
  expect([moment.isObserver, moment.ignoring.isIgnorer]).toEqual([true, true])
  expect(moment.linkPreviews.map((record) => previewAddress(record, 100))).toEqual([
    'https://evil.example/a.png',
  ])
})
