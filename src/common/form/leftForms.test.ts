/*
 * Checks two ways back for what was left: takePicture, which hands a picture to whatever waits for
 * it, and readLeft, which brings stored records of several shapes into the present one, judging by
 * the properties they have.
 */
import { nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { leftForms, offerPicture, takePicture } from './leftForms'
import { readLeft } from './readLeft'

it('gives a form only the picture that comes for it, and no earlier one that is still offered', async () => {
  const earlier = {
    kind: 'picture' as const,
    ID: 'a',
    run: 'b',
    title: 'Photo',
    words: '',
    picture: 'crack.jpg',
  }
  leftForms.value = [earlier]
  const use = vi.fn()
  takePicture(use)
  // The taker is registered by now, so this calls it at once and adds nothing to the list.
  offerPicture('drip.jpg')
  await nextTick()
  expect(use.mock.calls).toEqual([['drip.jpg']])
  expect(leftForms.value).toEqual([earlier])
})

const left = { ID: 'a', run: 'b', title: 'New task', words: 'Spa' }
const form = { ...left, address: '/tasks/create/1', before: null }
const state = { fields: { headline: 'Spa' }, before: {} }

// Each case adds its stored properties to a record with an address. With {} there is no state, so
// only words remain.
it.each<[string, object, object]>([
  ['a form', { state, part: { checklist: {} } }, { kind: 'form', state, part: { checklist: {} } }],
  [
    'a form to which the last version has added an empty part',
    { state, part: {} },
    { kind: 'form', part: undefined },
  ],
  [
    'the fields of the version before that',
    { fields: { headline: 'Spa' } },
    { kind: 'form', part: undefined, state: { fields: { headline: 'Spa' }, before: { headline: null } } },
  ],
  ['a form with a password', {}, { kind: 'words' }],
])('reads %s', (_, stored, expected) => {
  expect(readLeft({ ...form, ...stored } as never)).toMatchObject(expected)
})
