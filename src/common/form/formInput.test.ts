/*
 * Checks how `createFormInput` tells a member's entries from what fills a form, and how it merges
 * those entries with newer states from the server. The tests drive it with objects in place of
 * components: the input reads the form through a getter, so assigning to the form counts as
 * typing, and `fill`, `putIn`, `catchUp` or `putBack` then changes the same form. `join` tells the
 * input about the open form, above all its phase and what it may already have sent. Most
 * expectations compare the whole outcome with the base that the input remembers, so the order of
 * calls within a test matters. One test reads the shared `toast.current` and expects it to be
 * empty at first.
 */
import { expect, it, vi } from 'vitest'
import { reactive, watch } from 'vue'
import { toast } from '@/ui/toast/toast'
import type { OpenForm } from '@/ui/fields/openForms'
import { settleReach } from '../pickers/recipients/allMembers'
import { OtherResponse } from '../sending/otherResponse'
import { createFormInput } from './formInput'
import type { FormWords } from './formWords'
import { tooLongIn } from './useFormErrors'

it('finds the fields that the server refuses', () => {
  const fields = [
    { name: 'text', valid: false },
    { name: 'title', valid: true },
    { name: 'zub', valid: false },
  ]
  const data = { error: 'validationFailure', dataValidation: { fields } }
  // Only the names given here are looked for. "zub" is refused too but gets no entry, and "title"
  // is valid, which leaves "text".
  const refusals = tooLongIn(['text', 'title'])
  expect(Object.keys(refusals({ data }))).toEqual(['text'])
  // The same field data under another error code says nothing about the fields.
  expect(refusals({ data: { ...data, error: 'other' } })).toEqual({})
})

const person = (ID: number) => ({ ID, name: '', homezubID: 1 })
const field = (name: string, value: unknown) => ({ name, value })

/**
 * `settle` works on this very object, so the form must be changed in place and not replaced. Since
 * `start` and `end` are one choice, an entry in either holds both.
 */
function openForm() {
  const blank = { title: '', text: '', public: 1, recipientList: [] as object[], start: 1, end: 2 }
  const form = { ...blank, fields: [field('amount', null), field('reason', null)] }
  const options = { text: 'text', choice: ['start', 'end'], settle: settleReach(form) }
  return { form, input: createFormInput(() => form, options) }
}

it('is put back without a moment in which anything is missing', () => {
  const form = reactive({ title: 'Bar', recipientList: [person(5)], note: undefined as string | undefined })
  const input = createFormInput(() => form)
  const state = input.keep()
  const seen = new Set<unknown>()
  // With `sync`, the callback runs at each single assignment, so it also sees the states in
  // between. A list that was missing for a moment would make `.length` throw.
  watch(form, () => seen.add(form.recipientList.length), { flush: 'sync' })
  Object.assign(form, { title: 'Pool', recipientList: [], note: 'late' })
  input.putBack(state)
  expect(form).toEqual({ title: 'Bar', recipientList: [person(5)], note: undefined })
  // The new title comes first, while the old list still has one person, and then the list is
  // emptied. Putting back the one person adds no third value to the set.
  expect([...seen]).toEqual([1, 0])
})

it('leaves empty what was emptied', () => {
  const form = { title: '', note: 'late' as string | undefined }
  const input = createFormInput(() => form)
  // "note" is among the names but has no value in `fields`, which means that it was emptied, so
  // "late" must go. `before` holds values in their written form, as JSON text, and `input.before`
  // gives them back as read.
  input.putBack({ state: { fields: { title: 'Bar' }, names: ['title', 'note'], before: { note: '"late"' } } })
  expect([form, input.before('note')]).toEqual([{ title: 'Bar', note: undefined }, 'late'])
})

it('tells what was entered from what presets, defaults and rules have filled in', () => {
  const { form, input } = openForm()
  const anna = person(5)
  input.fill(() => Object.assign(form, { title: 'Pool', text: 'Closed', recipientList: [anna] }))
  // This changes the very object that was filled in. The person still counts as the same one, so a
  // name that is learnt later is not taken for an entry.
  anna.name = 'Anna'
  expect(input.hasEntries()).toBe(false)
  form.title = 'Bar'
  expect(input.hasEntries()).toBe(true)
  // An entry is a difference from what was filled in, not a trace of typing. Back at "Pool" there
  // is none.
  form.title = 'Pool'
  expect(input.hasEntries()).toBe(false)
})

// Each row gives what is entered, what is then filled in, and what the form must say. In the half
// choice, an entry of 5 in `end` also holds `start` at 1, so neither 3 nor 4 gets in. In the row
// with certain people, `settle` has to bring `public` from 2 back to 1, since the entered list
// stays.
it.each<[string, entered: object, filled: object, says: object]>([
  ['a word', { title: 'Bar' }, { title: 'Pool' }, { title: 'Bar' }],
  ['nothing where there is nothing', { title: 'Bar' }, { title: '' }, { title: 'Bar' }],
  ['a text, which goes on below', { text: 'Ask Mara' }, { text: 'Closed. ' }, { text: 'Closed. Ask Mara' }],
  ['half a choice, which is whole', { end: 5 }, { start: 3, end: 4 }, { start: 1, end: 5 }],
  [
    'one field of several',
    { fields: [field('amount', 20), field('reason', null)] },
    { fields: [field('reason', 'Noise'), field('amount', 50)] },
    { fields: [field('reason', 'Noise'), field('amount', 20)] },
  ],
  [
    'certain people, who are not everybody',
    { recipientList: [person(5)] },
    { recipientList: [], public: 2 },
    { recipientList: [person(5)], public: 1 },
  ],
  ['a secret', { public: 0 }, { public: 2 }, { public: 0 }],
])('fills the form around what has been entered: %s', (_, entered, filled, says) => {
  const { form, input } = openForm()
  Object.assign(form, entered)
  // Filling in the same again must change nothing. In the second round the offered "Closed. "
  // equals the text filled in before, so the member's text is kept as it is and does not get
  // "Closed. " twice.
  for (let times = 0; times < 2; times++) {
    input.fill(() => Object.assign(form, filled))
    expect(form).toMatchObject(says)
  }
  // What was filled in becomes the new base, and the entry still differs from it, as "Bar" does
  // from "Pool".
  expect(input.hasEntries()).toBe(true)
})

it('gives way to a chosen template with what was entered before, but for text and secrecy, and not with what comes after', () => {
  const { form, input } = openForm()
  Object.assign(form, { title: 'Bar', text: 'Ask Mara', public: 0 })
  const since = input.mark()
  // This comes after the mark, so it lasts against the template. It takes `end` along as the other
  // half of the choice, which is why that stays at 2 and does not become 4.
  form.start = 9
  input.fill(
    () => Object.assign(form, { title: 'Pool', text: 'Closed. ', public: 2, start: 3, end: 4 }),
    since,
  )
  expect(form).toMatchObject({ title: 'Pool', text: 'Closed. Ask Mara', public: 0, start: 9, end: 2 })
  // The next one takes its place.
  input.fill(() => Object.assign(form, { title: '', text: 'Open. ' }), input.mark())
  // The title "Pool" came from the template, so it is no entry any more and even an empty title
  // replaces it. From "Closed. Ask Mara" the former "Closed. " is cut off, and the rest goes below
  // "Open. ".
  expect(form).toMatchObject({ title: '', text: 'Open. Ask Mara' })
})

it("takes out the former template's parts, and brings back what that has replaced, but for what was changed since", () => {
  const { form, input } = openForm()
  Object.assign(form, { title: 'Bar' })
  // The order matters: `takeOut` needs the former template's record, which `putIn` then
  // overwrites. `takeOut` also writes the restored values into `since`. Otherwise a title brought
  // back from "Pool" to "Bar" would look as if it had been entered after the mark, and would hold
  // off the next template's title.
  const choose = (fields: object) => {
    const since = input.mark()
    input.takeOut(since)
    input.putIn(() => Object.assign(form, fields), since)
  }
  choose({ title: 'Pool', text: 'Closed. ', start: 3, end: 4, public: 2, recipientList: [person(5)] })
  // This is changed over the template's list, so `takeOut` leaves it alone while the other fields
  // go back.
  form.recipientList = [person(6)]
  choose({ text: 'Open. ' })
  expect(form).toMatchObject({ title: 'Bar', text: 'Open. ', start: 1, end: 2, public: 1 })
  expect(form.recipientList).toEqual([person(6)])
  // Not only the values are back but also what they are compared with: "Bar" is the member's entry
  // over an empty title again, while 1 is just the start that the form had.
  expect([input.hasChanged('title'), input.hasChanged('start')]).toEqual([true, false])
  choose({ title: 'Spa' })
  expect(form).toMatchObject({ title: 'Spa', text: '' })
})

it('says so when the rights take back what was entered, and calls off what is about to be sent', async () => {
  const form = { public: 1 }
  const rights = { denySecrets: false }
  // Does nothing until the rights deny secrets. From then on it raises 0 to 1.
  const demand = () => rights.denySecrets && (form.public = Math.max(form.public, 1))
  const input = createFormInput(() => form, { demand })
  let open: Pick<OpenForm, 'whenFilled'> = {}
  // The input hands its facts to the open form through `describe`, which is how the test gets hold
  // of `whenFilled`.
  input.join({ phase: 'editing', describe: (facts) => (open = facts) })
  form.public = 0
  let settle: () => void = () => undefined
  input.awaits(new Promise<void>((resolve) => (settle = resolve)))
  // It has to be asked before `enforce` runs, because it compares the number of overruled entries
  // at this moment with the number at the end.
  const whenFilled = open.whenFilled?.()
  expect(toast.current).toBeUndefined()
  rights.denySecrets = true
  input.enforce()
  settle()
  expect(form.public).toBe(1)
  expect(toast.current?.text).toContain('Your rights do not allow this choice.')
  // The awaited promise was fulfilled, so it is only the overruled entry that calls off the
  // sending.
  expect(await whenFilled).toBe(false)
  // Nothing is pending any more, and the earlier overruling does not count against a new attempt.
  expect(open.whenFilled?.()).toBeUndefined()
})

const openNow = { phase: 'editing' as const, describe: () => undefined }
/**
 * `tried.said` holds what was sent while it is unknown whether it arrived.
 */
const formThatSent = (said: object) => ({ ...openNow, tried: { said } })

it("takes over others' changes, and knows its own when they come back", () => {
  const form = { title: 'Pool', text: 'Closed', tags: ['spa'] }
  const input = createFormInput(() => form)
  Object.assign(form, { title: 'Bar', tags: ['spa', 'bar'] })
  // Compared with the first state, only the member changed the title and only the others changed
  // the text, so both changes stay. Each side added one tag, and the list gets both.
  input.catchUp({ title: 'Pool', text: 'Open', tags: ['spa', 'pool'] })
  expect(form).toEqual({ title: 'Bar', text: 'Open', tags: ['spa', 'pool', 'bar'] })

  // That has arrived, though nobody has said so. Then both go on.
  input.join(formThatSent({ ...form }))
  Object.assign(form, { title: 'Pool', tags: ['spa', 'pool'] })
  // "Bar" and the tag "bar" are what was sent, so they are not taken for a colleague's change. The
  // member has since gone back to "Pool", and that must win although it equals the title at the
  // very start. Only "Full" is news.
  input.catchUp({ title: 'Bar', text: 'Full', tags: ['spa', 'pool', 'bar'] })
  expect(form).toEqual({ title: 'Pool', text: 'Full', tags: ['spa', 'pool'] })

  // Now that it is saved, it is nobody's change any more.
  input.join(openNow)
  // Makes the present values the base. Without it, the title and tags would still count as entries
  // and would hold against the next state.
  input.forget()
  input.catchUp({ title: 'Spa', text: 'Full', tags: [] })
  expect(form).toEqual({ title: 'Spa', text: 'Full', tags: [] })
})

it('merges what fills it in place of the item, which is nothing that the member would lose', () => {
  const form = { title: 'Bar', text: 'Open' }
  const input = createFormInput(() => form)
  // Names the item that "Bar" was filled in over. The title thus differs from the server's without
  // being an entry, and still survives when only the text changes there.
  input.compareWith({ title: 'Pool', text: 'Open' })
  input.catchUp({ title: 'Pool', text: 'Open' })
  expect(input.hasEntries()).toBe(false)
  input.catchUp({ title: 'Pool', text: 'Full' })
  expect(form).toEqual({ title: 'Bar', text: 'Full' })
})

it('proposes nothing anew while it is on its way, or may have arrived, and never over what was entered', () => {
  const form = { start: 1, end: 2 }
  const input = createFormInput(() => form, { byClock: () => ({ start: 3, end: 4 }) })
  for (const state of [{ phase: 'checking' as const }, { tried: { said: {} } }]) {
    input.join({ ...openNow, ...state })
    expect(form).toEqual({ start: 1, end: 2 })
  }
  form.end = 9
  input.join(openNow)
  // Each field is looked at by itself: `start` still says what was filled in and moves to 3, while
  // the entered 9 stays.
  expect(form).toEqual({ start: 3, end: 9 })
})

/**
 * Stands for a member who reads the warning and agrees. The merge itself does not happen here;
 * `catchUp` has to be called again.
 */
function agreeTo(catchUp: () => void) {
  try {
    catchUp()
  } catch (warning) {
    if (warning instanceof OtherResponse) warning.agree()
  }
}

const shift = {
  title: 'Late shift',
  text: '<p>Quiet.</p><p>The lift is out.</p><p><img src="/a.jpg?by=1"></p>',
  priority: 1,
  place: { ID: 1, name: 'Lobby' },
  fields: [field('guest', '<p>Ms Okafor</p>'), field('room', 12)],
}

/**
 * The words in which the question shows a value. Places go by name alone, so a change from place 1
 * to place 3, both "Lobby", gives nothing to ask about.
 */
const inWords = ({ title, text, priority, place, fields }: typeof shift): FormWords => [
  ['Title', title],
  ['Text', text],
  ['Priority', ['low', 'normal', 'high'][priority]],
  ['Place', place.name],
  ...fields.map(({ name, value }) => [name, String(value)] as const),
]

// A row without a last element expects no question. That holds where both changes fit together, as
// with two different paragraphs, or where the first's change is none that they could see, as with
// a picture's new address.
it.each<[string, mine: object, now: object, asked?: string]>([
  [
    'a paragraph',
    { text: shift.text.replace('out', 'stuck') },
    { text: shift.text.replace('out', 'running') },
    'Text: The lift is running.',
  ],
  [
    'a paragraph that the first has removed',
    { text: shift.text.replace('out', 'stuck') },
    { text: shift.text.replace('<p>The lift is out.</p>', '') },
    'Removed: The lift is out.',
  ],
  ['a title', { title: 'Night' }, { title: 'Evening' }, 'Title: Evening'],
  ['a title that the first has emptied', { title: 'Night' }, { title: '' }, 'Title: –'],
  ['a choice', { priority: 2 }, { priority: 0 }, 'Priority: low'],
  [
    'a field of the type',
    { fields: [field('guest', '<p>Ms Brandt</p>'), field('room', 12)] },
    { fields: [field('guest', '<p>Mr Novak</p>'), field('room', 14)] },
    'guest: Mr Novak',
  ],
  [
    'two paragraphs',
    { text: shift.text.replace('out', 'stuck') },
    { text: shift.text.replace('Qu', 'Very qu') },
  ],
  [
    'a place that reads the same to the first',
    { place: { ID: 2, name: 'Bar' } },
    { place: { ID: 3, name: 'Lobby' } },
  ],
  [
    'a text whose picture the server has only signed anew',
    { text: shift.text.replace('<p><img', '<p>See: <img') },
    { text: shift.text.replace('by=1', 'by=2') },
  ],
])(
  'two have changed %s, and the second is asked only where something of the first would go',
  (_, mine, now, asked) => {
    const form = { ...shift }
    const input = createFormInput(() => form, { inWords })
    Object.assign(form, mine)
    const catchUp = () => input.catchUp({ ...shift, ...now })
    // Nothing gives way before they have agreed to that, whatever else they change.
    for (let time = 0; asked && time < 2; time++) {
      // `toThrow` looks for this text within the message. The second round shows that a merge
      // which was called off has not made the server's state the new base; otherwise it would now
      // go through.
      expect(catchUp).toThrow(`“${asked}”\n\nThere was another response`)
      Object.assign(form, { color: time })
    }
    if (asked) agreeTo(catchUp)
    catchUp()
    // Once agreed, the second's values win. The row with `fields` is left out, since there the
    // first has also changed the room from 12 to 14, which the second did not touch.
    if (asked && !('fields' in mine)) expect(form).toMatchObject({ ...shift, ...mine })
  },
)

const first = { title: 'Pool', text: '<p>Closed</p>', start: 1, end: 2 }
const sent = { title: 'Bar', text: '<p>Closed</p><p>Till tusday</p>', start: 3, end: 4 }

// `since` is what the member changed after sending, `now` what the server has. If `now` shows the
// sent values, differences from them are corrections by others and are taken over, like the end 5.
// In the last row the title is still "Pool", so the sending was lost and the member's start 3 wins
// over 5.
it.each<[string, since: object, now: object, says: object]>([
  ['has come through', {}, sent, sent],
  ['has been lost', {}, first, sent],
  [
    'has come through, and others have emptied the text since',
    {},
    { ...sent, text: '' },
    { ...sent, text: '' },
  ],
  [
    'was corrected',
    {},
    { ...sent, text: '<p>Closed</p><p>Till Tuesday</p>', end: 5 },
    { ...sent, text: '<p>Closed</p><p>Till Tuesday</p>', end: 5 },
  ],
  [
    'was corrected, and goes on',
    { title: 'Spa', text: `${sent.text}<p>Sorry</p>` },
    { ...sent, text: '<p>Closed today</p><p>Till tusday</p>' },
    { ...sent, title: 'Spa', text: '<p>Closed today</p><p>Till tusday</p><p>Sorry</p>' },
  ],
  ['has been lost, and others have changed the same', {}, { ...first, start: 5 }, sent],
])('knows whether what was sent without an answer %s', (_, since, now, says) => {
  for (const isNewRun of [false, true]) {
    let form = { ...first }
    let input = createFormInput(() => form, { choice: ['start', 'end'] })
    Object.assign(form, sent)
    input.catchUp(first)
    Object.assign(form, since)
    if (isNewRun) {
      // Must come before `form` is assigned anew, because the input reads whatever that variable
      // holds.
      const kept = input.keep()
      // After a new start the form is built from the server's present state. What the entries were
      // once made over can then come only from `kept`.
      form = { ...first, ...now }
      input = createFormInput(() => form, { choice: ['start', 'end'] })
      input.putBack(kept)
    }
    input.join(formThatSent(sent))
    input.catchUp(now)
    expect(form).toEqual(says)
  }
})

// The form says `before` again although `sent` has arrived, so the difference between these two is
// what must be undone. Person 3 goes, while the colleague's person 8 stays. In the last row,
// `readers` and `days` have to come back along with `isOwn`, though the member changed neither.
it.each<[string, before: object, sent: object, now: object, says: object]>([
  ['a value', { unit: 'm' }, { unit: undefined }, { unit: undefined }, { unit: 'm' }],
  [
    'a member, whom the server lists first, while a colleague has added another one',
    { people: [person(5)] },
    { people: [person(5), person(3)] },
    { people: [person(3), person(5), person(8)] },
    { people: [person(5), person(8)] },
  ],
  [
    'a choice, with what the server has forgotten along with it',
    { isOwn: true, readers: [person(5)], days: [true, false] },
    { isOwn: false, readers: [person(5)], days: [true, false] },
    { isOwn: false, readers: [], days: [false, false] },
    { isOwn: true, readers: [person(5)], days: [true, false] },
  ],
])('takes back what has arrived without an answer: %s', (_, before, sent, now, says) => {
  const form = { ...before }
  const input = createFormInput(() => form)
  // The round trip through JSON drops keys that are undefined, so in the first row `said` has no
  // `unit` at all. That must still be understood as an emptied field.
  input.join(formThatSent(JSON.parse(JSON.stringify(sent)) as object))
  input.catchUp(now)
  expect(form).toEqual(says)
})

it.each([false, true])(
  'knows what half a choice was made to, also after the end of the app: %s',
  (hasEnded) => {
    const followChoice = vi.fn()
    const form = { title: '', start: 1, end: 2 }
    const options = { choice: ['start', 'end'], followChoice }
    let input = createFormInput(() => form, options)
    form.end = 5
    if (hasEnded) {
      const kept = input.keep()
      // The new form starts from 3 and 4, so only the kept state still knows that the 5 was chosen
      // over 1 and 2.
      Object.assign(form, { start: 3, end: 4 })
      input = createFormInput(() => form, options)
      input.putBack(kept)
    }
    input.catchUp({ title: '', start: 3, end: 4 })
    // Expects a single call, with the choice as it was and as it is now. `start` is given too,
    // though only `end` was entered.
    expect(followChoice.mock.calls).toMatchObject([
      [
        { start: 1, end: 2 },
        { start: 3, end: 4 },
      ],
    ])
    expect(form).toMatchObject({ start: 1, end: 5 })
  },
)
