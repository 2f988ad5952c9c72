/*
 * Checks how moments are read and shown: hashtags, links, pictures, the conversion from wire form
 * and the notices that go away once something is seen. The text cases call pure functions on
 * markup, while the others replace the server or the notification store with fakes.
 */
import { expect, it, vi } from 'vitest'
import { previewAddress } from '@/common/attachments/attachmentRecord'
import { fakeServer } from '@/core/http/fakeServer'
import { user } from '@/core/session/user'
import { toNotification, type WireNotification } from '@/shell/notifications/notificationRecord'
import { notifications } from '@/shell/notifications/notifications'
import { hideNewMomentNotices, hideNoticesOf } from './momentNotices'
import { toMoment } from './momentRecord'
import { momentsApi } from './momentsApi'
import { hasText, linksIn, withBoldHashtags, withoutForeignPictures } from './momentText'

// In the second row one "#" follows a letter, one stands before a comma and one before a space, so
// none starts a hashtag. In the last, the slash before "#" rules it out.
it.each([
  ['<p>#sun and #sun!</p>', '<p><b>#sun</b> and <b>#sun</b>!</p>'],
  ['a#b #, # c', 'a#b #, # c'],
  ['#Küche #spaß', '<b>#Küche</b> <b>#spaß</b>'],
  ['https://hotel.example/#rooms', 'https://hotel.example/#rooms'],
])('shows the hashtags of %s', (text, shown) => {
  expect(withBoldHashtags(text)).toBe(shown)
})

const watch = 'https://www.youtube.com/watch?v='

// The last video wins, and any video suppresses other links, as the second row shows. Words come
// from the visible text, not from `href`. The youtu.be row needs `VITE_YOUTUBE_SHORT_HOST` to name
// that host.
it.each([
  [`<p>${watch}abcdefghijk&amp;t=4</p><p>https://youtu.be/ABC-EF_HIJK</p>`, { videoID: 'ABC-EF_HIJK' }],
  [`<a href="${watch}abcdefghijk">${watch}abcdefghijk</a> https://hotel.example`, { videoID: 'abcdefghijk' }],
  // Neither of the wrong length, nor anything that could leave the thumbnail's address.
  [`${watch}abcdefghij ${watch}abcdefghijkl ${watch}a"onload=x`, {}],
  ['<b>(https://a.example/x</b> and see:http://b.example/y', { externalLink: 'http://b.example/y' }],
  ['javascript:alert("https://") ftp://c.example', {}],
])('finds what %s links to', (text, links) => {
  // `toEqual` treats an undefined property as absent, so `{}` matches although `linksIn` names
  // both fields.
  expect(linksIn(text)).toEqual(links)
})

it('keeps only the pictures of the app itself', () => {
  const emoticon = '<img src="/images/tw-emoticons/20/1f600.png">'
  // The first has the right path on another host; the second merely contains "/images/" further
  // along its path, which must start with it.
  const foreign = '<img src="https://evil.example/images/track.png"><img src="/uploads/images/1.png">'
  expect(withoutForeignPictures(`<p>Hi ${emoticon}${foreign}</p>`)).toBe(`<p>Hi ${emoticon}</p>`)
  expect(['<p></p><div><br /></div>', '<p>&nbsp;</p>', `<p>${emoticon}</p>`].map(hasText)).toEqual([
    false,
    false,
    true,
  ])
})

// The attachments come as an object keyed by ID, the numbers as strings and the rights as an empty
// array. "commenter" is what makes the member an observer here.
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

// Unlike `get`, which throws without a moment, `observe` accepts a bare success and rejects only a
// refusal.
it('observes a moment that the answer does not name', async () => {
  fakeServer(() => ({ success: true }))
  expect(await momentsApi.observe(7)).toBeUndefined()
  fakeServer(() => ({ success: false }))
  await expect(momentsApi.observe(7)).rejects.toThrow()
})

// Each row gives a label, the action and the IDs of the notices that it must hide, in order.
it.each<[string, () => void, number[]]>([
  ['the whole feed', () => hideNewMomentNotices({}), [1, 2, 3]],
  ["one colleague's moments", () => hideNewMomentNotices({ userID: 7 }), [1]],
  ['the moments of one zub', () => hideNewMomentNotices({ zubID: 2 }), [2]],
  ['a moment', () => hideNoticesOf(50), [1, 4]],
])('whoever has seen %s is no longer told of it', (_, see, hidden) => {
  const notice = (ID: number, more: Partial<WireNotification>) =>
    toNotification({ hash: `h${ID}`, timestamp: ID, itemType: 'moment', notificationIDs: [ID], ...more })
  // Notice 3 matches "addMoment" as a substring, so the whole feed hides it, but the filter by
  // colleague leaves summaries out. IDs mix strings and numbers because the comparison converts
  // them.
  vi.spyOn(notifications, 'get').mockReturnValue([
    notice(1, { itemID: '50', zubID: 1, userID: 7, actionTypes: ['addMoment'] }),
    notice(2, { itemID: 51, zubID: '2', userID: 8, actionTypes: ['addMoment'] }),
    notice(3, { zubID: 1, userID: 7, actionTypes: ['addMomentLoginSummary'] }),
    notice(4, { itemID: 50, zubID: 1, userID: 8, actionTypes: ['commentMoment'] }),
  ])
  // Stubbed, so the calls are recorded without the real hiding being run.
  const hide = vi.spyOn(notifications, 'hideNotification').mockResolvedValue()
  see()
  expect(hide.mock.calls.flatMap(([{ notificationIDs }]) => notificationIDs)).toEqual(hidden)
})
