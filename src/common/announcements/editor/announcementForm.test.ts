/*
 * Checks what a form sends when saved, which end times it refuses and which placeholders an
 * article yields. The saving cases vary one shared form and name just the picture fields they
 * expect.
 */
import { expect, test } from 'vitest'
import { placeholdersOf } from '../placeholders'
import { endError, saveFields, startForm, type AnnouncementForm } from './announcementForm'

/**
 * 99 is a moment in 1970, long past. `saveFields` accepts it all the same, as it only requires
 * that an end is set; `endError` judges the time.
 */
const form: AnnouncementForm = { ...startForm({ zubID: 1 }), expirationTime: 99 }
/**
 * An empty title falls back to the item's, here "Lift", and an empty teaser is sent as null.
 */
const always = {
  headline: 'Lift',
  teaser: null,
  expiration: 'time',
  expirationTime: 99,
  showToAllAllowed: false,
}

test.each<[Partial<AnnouncementForm>, string | undefined, object | undefined]>([
  [{ imgKey: 'a' }, 'unused', { imgType: 'predefined', imgKey: 'a' }],
  [{ imgKey: 'a', expirationTime: null }, undefined, undefined],
  [{ imgType: 'url' }, undefined, undefined],
  [{ imgType: 'url', imgUrl: 'javascript:x' }, undefined, undefined],
  [{ imgType: 'upload' }, undefined, undefined],
  [{ imgType: 'upload', storedUpload: 'old.jpg' }, undefined, { imgType: 'upload' }],
  [{ imgType: 'upload', storedUpload: 'old.jpg' }, 'T', { imgType: 'upload', imgTicket: 'T' }],
])('saving %o with the ticket %s', (changes, ticket, picture) => {
  // Where no picture is expected, `picture &&` yields undefined, which is what a refused save
  // returns.
  expect(saveFields({ ...form, ...changes }, 'Lift', ticket)).toEqual(picture && { ...always, ...picture })
})

test('an announcement cannot end before it is shown', () => {
  // 4e9 seconds lies in the year 2096.
  const errors = [99, 4e9].map((expirationTime) => endError({ ...form, expirationTime }))
  expect(errors).toEqual(['Please choose a time in the future.', undefined])
  expect(endError({ ...form, expiration: 'never' })).toBeUndefined()
})

test("an article's placeholders come from its current version, as plain text cut to 200 characters", () => {
  // "One " takes 4 of the 200 characters, which leaves 196 for the x's; the dots come on top.
  const currentVersion = { title: 'New', text: `<ul><li>One</li><li>${'x'.repeat(250)}</li></ul>` }
  expect(placeholdersOf({ title: 'Old', currentVersion })).toEqual({
    title: 'New',
    teaser: `One ${'x'.repeat(196)}...`,
  })
})
