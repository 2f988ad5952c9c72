/*
 * Runs `useTranslation` and `translate` against a fake server. The tests cover switching back and
 * forth, texts that change while a request is running, failed and partly empty answers, the copy
 * made for display, and how a request names its item.
 */
import { expect, test } from 'vitest'
import { shallowRef } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { translate } from './translationApi'
import { useTranslation } from './useTranslation'

/**
 * Each request takes the next of `answers`. One request too many gets no `translation` and fails.
 * `texts` is a function because `shown` must be read anew after each change.
 */
function translateNews(...answers: (string | null)[][]) {
  const requests = fakeServer(() => ({ translation: answers.shift() }))
  // A `shallowRef` notices only a new object, so the tests replace the whole item instead of
  // changing a field.
  const stored = shallowRef({ ID: 4, zubID: 1, title: 'Aufzug', text: 'Defekt', likers: 0 })
  const more = shallowRef<string[]>([])
  const translation = useTranslation({ item: () => stored.value, itemType: 'news', more: () => more.value })
  const texts = () => [translation.shown?.title, translation.shown?.text]
  return { requests, stored, more, texts, translation }
}

test('switches back and forth on one request, and stays through a new reading', async () => {
  const { requests, stored, texts, translation } = translateNews(['Lift', 'Broken'])
  // The first call sets `isBusy` before it waits, so the second returns at once and the pair acts
  // as a single tap. The next toggle then switches back to the original.
  await Promise.all([translation.toggle(), translation.toggle()])
  await translation.toggle()
  expect(texts()).toEqual(['Aufzug', 'Defekt'])
  // The translated words are kept while the original is shown, so no second request is needed.
  await translation.toggle()
  expect([texts(), requests.length]).toEqual([['Lift', 'Broken'], 1])

  // Words are looked up by their original text, so a new object with the same texts stays
  // translated, while `likers` comes from the new item.
  stored.value = { ...stored.value, likers: 1 }
  expect([texts(), translation.shown?.likers]).toEqual([['Lift', 'Broken'], 1])
})

test('what arrives or changes after the tap, or while it is being translated, is translated as well', async () => {
  const { stored, more, texts, translation } = translateNews(
    ['Lift', 'Broken'],
    ['Lift', 'Mended'],
    ['Lift', 'Mended', 'Spa'],
  )
  // The request already holds "Defekt" when the text changes. After the first answer "Repariert"
  // is still unknown, so `translateAll` runs again and gets the second answer before `running`
  // resolves.
  const running = translation.toggle()
  stored.value = { ...stored.value, text: 'Repariert' }
  await running
  expect(texts()).toEqual(['Lift', 'Mended'])

  // No tap is needed here: the watcher asks for the new text by itself. Until the third answer is
  // in, `of` returns the original, hence the poll.
  more.value = ['Bad']
  expect([texts(), translation.of('Bad')]).toEqual([['Lift', 'Mended'], 'Bad'])
  await expect.poll(() => translation.of('Bad')).toBe('Spa')
})

test('an answer of another length is a failure, and an empty text shifts nothing', async () => {
  // One answer for two texts makes `translate` throw, so the original stays and the next toggle
  // asks again. Then the empty first answer leaves "Aufzug", and "Broken" still lands in the
  // second field.
  const { texts, translation } = translateNews(['Lift'], ['', 'Broken'])
  await translation.toggle()
  expect([texts(), translation.isTranslated]).toEqual([['Aufzug', 'Defekt'], false])
  await translation.toggle()
  expect(texts()).toEqual(['Aufzug', 'Broken'])
})

/**
 * The IDs show that whatever is not a text is carried over into the copy.
 */
const poll = { ID: 2, title: 'Wann?', text: '', answers: [{ ID: 7, text: 'Mo' }] }

/** By the item type: an item, what is sent of it, and how it shows. The item itself must not change. */
test.each([
  [
    'idea',
    { title: '', text: 'Rad', tags: ['Spa'], poll },
    ['Rad', 'Spa', 'Wann?', '', 'Mo'],
    {
      title: '',
      text: 'Rad!',
      tags: ['Spa!'],
      poll: { ID: 2, title: 'Wann?!', text: '', answers: [{ ID: 7, text: 'Mo!' }] },
    },
  ],
  [
    'article',
    { showVersion: { title: 'Feuer', text: '' }, tags: [] },
    ['Feuer', ''],
    { showVersion: { title: 'Feuer!', text: '' }, tags: [] },
  ],
  [
    'amAsset',
    { name: 'Pumpe', model: '', make: 'Acme', displayStatus: ['Aktiv'] },
    ['Pumpe', 'Acme', 'Aktiv'],
    { name: 'Pumpe!', model: '', make: 'Acme!', displayStatus: ['Aktiv!'] },
  ],
  ['taskDbObject', { title: 'Hahn', type: 'task' }, ['Hahn'], { title: 'Hahn!', type: 'task' }],
])('the record of a translated %s stays as it is stored', async (itemType, item, sent, shown) => {
  // Cloned beforehand, since a change to `item` itself would go unnoticed if it were compared with
  // itself.
  const stored = structuredClone(item)
  // Each text comes back with "!" and an empty one stays empty. "Bett" comes from `more` and so
  // stands after the item's own texts.
  const requests = fakeServer(() => ({ translation: [...sent, 'Bett'].map((text) => text && `${text}!`) }))
  const translation = useTranslation({ item: () => item, itemType, more: () => ['Bett'] })
  await translation.toggle()
  expect(requests[0]?.body).toMatchObject({ entryText: [...sent, 'Bett'] })
  expect([translation.shown, translation.of('Bett')]).toEqual([shown, 'Bett!'])
  expect(item).toEqual(stored)
})

test.each([
  ['comment', { taskID: 7, dayID: 2 }, { taskID: 7, dayID: 2, parentType: 'taskDbObject', commentID: 9 }],
  ['comment', { subjectID: 5, itemType: 'news' }, { ID: 5, parentType: 'news', commentID: 9 }],
  ['taskDbObject', { ID: 1, taskID: 7, dayID: 2 }, { taskID: 7, dayID: 2, parentType: 'taskDbObject' }],
  ['qvWorkGroup', { ID: 1, workGroupID: 3 }, { ID: 3 }],
])('names a %s of %o', async (itemType, item, reference) => {
  const requests = fakeServer(() => ({ translation: [] }))
  // With no texts, the empty answer has the right length and `translate` does not fail, so only
  // the request is compared.
  await translate({ item: { ...item, zubID: 1 }, comment: { ID: 9 }, itemType }, [])
  expect(requests[0]?.body).toEqual({ item: reference, itemType, zubId: 1, entryText: [], isHelpZub: false })
})
