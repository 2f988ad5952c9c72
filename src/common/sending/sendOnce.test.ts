/*
 * Plays a server in memory to check that `createOnce` leaves what was sent there once, even if its
 * answer gets lost. `openForm` ties a form's fields, its holder and spies for reading and saving
 * to the shared `posts`. `loseFirst` makes the first save fail, with or without its entry having
 * arrived, while `isLineDown` keeps the list from being read. Then the tests send again, answer
 * dialogs through `question` and `answerWarning`, and compare `posts`. Edits, steps and an ended
 * session are tried towards the end.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { missing, there } from '@/core/errors/outcome'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { ajax } from '@/core/http/ajax'
import { RefusedError } from '@/core/http/answers'
import { fakeServer } from '@/core/http/fakeServer'
import { HttpFailure, type HttpAnswer } from '@/core/http/request'
import { transport } from '@/core/http/transport'
import { DeferredWithUpdate } from '@/lib/DeferredWithUpdate'
import { rootBus } from '@/lib/rootBus'
import { uuid } from '@/lib/uuid'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import type { ConfirmDialogConfig } from '@/ui/dialogs/confirmConfig'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import type { SentTry } from '@/ui/fields/openForms'
import type { SentEntry } from './askWhetherSent'
import { copyOf } from './written'
import { knownEntries } from './knownEntries'
import { nothingNew } from './newEntry'
import { createOnce, type TryHolder } from './sendOnce'

/**
 * Without an argument the failure has no answer at all, as when the line breaks. With one, status
 * 0 and empty data fill in what is not given.
 */
const failure = (answer?: Partial<HttpAnswer>) =>
  new HttpFailure(
    { method: 'POST', url: 'news/create' },
    answer && { status: 0, data: null, headers: new Headers(), ...answer },
  )
const lose = () => Promise.reject(failure())

const newHolder = (tried?: SentTry): TryHolder & { tried?: SentTry } => ({
  tried,
  // Writes through `this`, so that after `openForm` has spread this object the try lands on the
  // copy that `createOnce` was given.
  noteTry(latest) {
    this.tried = latest
  },
})

interface Post {
  ID: number
  title: string
  /** A colleague may move it. */
  day?: string
  time?: number
}

/** What the server has. */
let posts: Post[]
/** Each test has its own. */
let kind: string
/** Nothing can be read until the member has heard of the lost answer. */
let isLineDown = false
// The seeded entry has the ID 7, and the tests count on that. A `kind` for each test keeps apart
// what `knownEntries` has noted, which outlives a single form.
beforeEach(({ task }) => {
  posts = [{ ID: 7, title: 'Frost' }]
  kind = task.id
})

function post(said: Omit<Post, 'ID'>): Post {
  // One above the highest ID there is: 8 after the seeded 7, or 1 if the list is empty. So a later
  // entry has a higher ID than those beside it.
  const made = { ...said, ID: 1 + Math.max(0, ...posts.map(({ ID }) => ID)) }
  posts.push(made)
  return made
}

/**
 * Compares the titles alone. Two posts that differ just in their `day` look alike to the search,
 * and the tests with two lamps rely on that.
 */
const isSame =
  ({ title }: Post) =>
  (said: { title?: string }) =>
    title === said.title

interface FormFacts extends Pick<Post, 'day'> {
  ID?: string
  /** The answers name what has been made. */
  isNamed?: boolean
  looksAhead?: true
}

/** A form for a post. `tried` is what the phone has kept of it. */
function openForm(
  title = 'Frost',
  tried?: SentTry,
  { ID = uuid.generate(), day, isNamed = true, looksAhead }: FormFacts = {},
) {
  // `contents` hands out this very object, so a test changes what the member has typed by setting
  // `form.title` between two tries.
  const form = { title, day }
  const holder: TryHolder = { ...newHolder(tried), ID, contents: () => form }
  // Whatever is read counts as seen by this phone from then on. Each entry brings an `isSame`
  // bound to itself, and the post as `saved`, which `send` resolves with if that entry is the
  // answer.
  const read = vi.fn(() => {
    if (isLineDown) return lose()
    for (const { ID } of posts) knownEntries.note(kind, ID)
    return Promise.resolve(posts.map((saved) => ({ ...saved, isSame: isSame(saved), saved })))
  })
  // Without an arrived entry a new post is made. With one, that post is overwritten in its place
  // and keeps its ID, so `posts` shows which of the two has happened.
  const save = vi.fn((arrived?: SentEntry<Post>) => {
    if (!arrived) return Promise.resolve(post(form))
    posts = posts.map((one) => (one.ID === arrived.ID ? { ...one, ...form } : one))
    return Promise.resolve({ ...form, ID: arrived.ID })
  })
  const late = vi.fn()
  // This calls `newest` in a microtask of its own and may read the list before any `send`. A test
  // that counts reads has to let that end first.
  const send = createOnce(
    {
      holder,
      newest: () => ({ kind, looksAhead, read }),
      // Without a name for what was made, `noteMade` gets no ID and has to do with what the try
      // says.
      idOf: ({ ID }: Post) => (isNamed ? ID : undefined),
      send: save,
    },
    { onLate: late },
  )
  // It names itself only later.
  Object.assign(holder, { excerpt: () => form.title })
  return { form, holder, read, save, send, late }
}

type Form = ReturnType<typeof openForm>

/**
 * If it `hasArrived`, the post is made before the failure: the request got through, its answer did
 * not. The line goes down at the same moment, as otherwise the search that follows could find the
 * entry, and `send` would not reject.
 */
async function loseFirst(form: Form, hasArrived = false) {
  form.save.mockImplementationOnce(() => {
    if (hasArrived) post(form.form)
    isLineDown = true
    return lose()
  })
  await hearOfLostAnswer(form)
  // Calls are counted from the next try on. The spy still saves as before.
  form.save.mockClear()
}

async function hearOfLostAnswer({ send }: Pick<Form, 'send'>) {
  // The search for the answer waits on timers, so `send` and the advancing clock have to be
  // awaited together. Awaiting `send` first would hang, as nobody would move the clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await Promise.all([expect(send()).rejects.toBeInstanceOf(LostAnswer), vi.advanceTimersByTimeAsync(3000)])
  vi.useRealTimers()
  isLineDown = false
}

// A dismissed question is thrown on before `tellOutdated` is reached. After the other two the
// server may have something that is not on show.
test.each([
  ['a refusal', new RefusedError({ success: false }), 1],
  ['a lost answer', failure(), 1],
  ['a question that was dismissed', new DialogDismissed('cancel'), 0],
])('what lies under a form is read anew after %s: %s', async (_name, reason, times) => {
  const readAnew = vi.fn()
  onTestFinished(rootBus.on('readAnew', readAnew))
  const form = openForm()
  form.save.mockRejectedValueOnce(reason)
  await expect(form.send()).rejects.toThrow()
  expect(readAnew).toHaveBeenCalledTimes(times)
})

test('what lies under a form is read anew once the server tells late that it was saved', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const readAnew = vi.fn()
  onTestFinished(rootBus.on('readAnew', readAnew))
  // Fails at the first look and says `saved` from the second on. The first event comes with the
  // rejection, the second with the late answer.
  const findOut = vi.fn(() => Promise.resolve(there('saved'))).mockRejectedValueOnce(failure())
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const sending = scope.run(() => createOnce<string>({ holder: newHolder(), send: lose, findOut }))?.()
  await Promise.all([expect(sending).rejects.toBeInstanceOf(LostAnswer), vi.advanceTimersByTimeAsync(2000)])
  expect(readAnew).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(5000)
  expect(readAnew).toHaveBeenCalledTimes(2)
})

// In the last row another form with the same title has no answer either, so the `Fuse` that turns
// up could belong to both and the message stays open. In the second row nothing arrives, and the
// `Frost` on the server is known already by its ID 7.
test.each([
  ['has arrived', 'Lamp', true],
  ['was lost on its way', undefined, false],
  ['may be that of another form without an answer', 'Fuse', false],
])('the message about a lost answer hears by itself that the new entry %s', async (_name, made, isDone) => {
  knownEntries.note(kind, 7)
  if (made === 'Fuse') await loseFirst(openForm(made))
  const form = openForm(made)
  form.save.mockImplementationOnce(() => {
    if (made) post({ title: made })
    isLineDown = true
    return lose()
  })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const sending = form.send().catch((lost: unknown) => lost as LostAnswer)
  const [lost] = await Promise.all([sending, vi.advanceTimersByTimeAsync(3000)])
  const isKnown = () => 'isDone' in lost && lost.isDone.value
  // Nobody is led on from under the message.
  const late: unknown[] = []
  // Notes whether the message was settled by the time `onLate` ran. The `[true]` expected below
  // stands for one call, made after that.
  form.late.mockImplementation(() => late.push(isKnown()))
  expect(isKnown()).toBeUndefined()
  isLineDown = false
  await vi.advanceTimersByTimeAsync(60_000)
  expect([isKnown(), late]).toEqual(isDone ? [true, [true]] : [undefined, []])
})

// The source is undefined both without `newest` and with one that gives nothing, so either way the
// looks go through `findOut`.
test.each([undefined, nothingNew])(
  'a lost change is known not to have arrived after three looks',
  async (newest) => {
    vi.useFakeTimers()
    onTestFinished(() => void vi.useRealTimers())
    const findOut = vi.fn(() => Promise.resolve(missing))
    const send = createOnce({ holder: newHolder(), newest, send: lose, findOut })
    const sending = send().catch((lost: unknown) => lost as LostAnswer)
    const [lost] = await Promise.all([sending, vi.advanceTimersByTimeAsync(15_000)])
    expect([lost.isDone.value, findOut.mock.calls.length]).toEqual([false, 3])
  },
)

const AS_NEW = 'No, send it as new'

/** The answers that the member can tap. */
async function question() {
  await vi.waitUntil(() => dialogs.top)
  const { actions = [], subtitle } = { ...dialogs.top?.props } as {
    actions?: MenuAction[]
    subtitle?: string
  }
  return {
    subtitle,
    answers: actions.map(({ label }) => label),
    // Closes with the action itself, found by its label. If two labels are alike, the first one is
    // taken.
    tap: (answer: string) => dialogs.top?.close(actions.find(({ label }) => label === answer)),
  }
}

// The dialogs are shared, so one that a test leaves open would be the `top` that the next test
// finds.
afterEach(() => dialogs.dismissAll('cancel', { force: true }))

/** The member is shown what gives way, and agrees or not. */
async function answerWarning(former: string, id: 'overwrite' | 'cancel' | 'discard') {
  // Waits for a dialog with a `config`, as the question before it may still be on top.
  await vi.waitUntil(() => 'config' in { ...dialogs.top?.props })
  const { config } = { ...dialogs.top?.props } as { config: ConfirmDialogConfig }
  expect(config.text).toContain(`“${former}”`)
  dialogs.top?.close(config.buttons.find((button) => button.id === id))
}

/** What comes between the lost answer and the next try, and what the server then has besides the former entry. */
const between: [name: string, happens: (form: Form) => unknown, posts: string[]][] = [
  ['nothing', () => undefined, ['Frost']],
  ['a change of its words', ({ form }) => (form.title = 'Black ice'), ['Black ice']],
  ...[true, false].map((isNamed): (typeof between)[number] => [
    `three others from this phone, which the answers ${isNamed ? '' : 'do not '}name`,
    async () => {
      // One after the other, each from a new form that gets its answer. The `Frost` among them
      // says the same as the lost one and must not be taken for it, so two of them are expected.
      for (const title of ['Snow', 'Frost', 'Rain']) await openForm(title, undefined, { isNamed }).send()
    },
    ['Frost', 'Frost', 'Rain', 'Snow'],
  ]),
]

// Four things that can come between, two ways of getting lost and an app that ends or not make 16
// rows.
test.each(
  between.flatMap(([name, happens, ends]) =>
    ['answer', 'request'].flatMap((lost) =>
      [false, true].map((isEnded) => ({ name, happens, ends, lost, isEnded })),
    ),
  ),
)(
  'what was sent is there once, and nobody is asked: the $lost is lost, the app ends: $isEnded, then comes $name',
  async ({ happens, ends, lost, isEnded }) => {
    // Makes the seeded `Frost` one that was there before, so that it is not taken for the one sent
    // now.
    knownEntries.note(kind, 7)
    const first = openForm()
    await loseFirst(first, lost === 'answer')
    await happens(first)
    // The app that has ended is played by a form with a new ID, which has just the words and a
    // copy of the kept try. Say the answer was lost and the words changed: 7 and 8 both say
    // `Frost`, the kept `said` leads to 8, and that one becomes `Black ice`.
    const form = isEnded ? openForm(first.form.title, copyOf(first.holder.tried ?? {})) : first
    await form.send()
    expect(dialogs.top).toBeUndefined()
    const [former, ...others] = posts
    expect(former).toEqual({ ID: 7, title: 'Frost' })
    expect(others.map(({ title }) => title).sort()).toEqual(ends)
    expect(form.holder.tried).toBeUndefined()
  },
)

test.each([
  ['nothing', undefined],
  ['too little', true],
] as const)(
  'what was there before is known to a phone that has seen %s of its kind',
  async (_name, looksAhead) => {
    // Having seen 3 is too little, as the server already has 7. In both rows 7 must still count as
    // older than the try, so that a second `Frost` is made.
    if (looksAhead) knownEntries.note(kind, 3)
    const form = openForm('Frost', undefined, { looksAhead })
    // Lets the look that `createOnce` begins by itself end while the line is still up.
    await flushPromises()
    await loseFirst(form)
    await form.send()
    expect(posts.map(({ title }) => title)).toEqual(['Frost', 'Frost'])
  },
)

test('an entry that grows out of a draft is known by the ID of that', async () => {
  // The ID 7 lies below the `newestID` 9, so by that alone the entry would be older than the try.
  // The `draftID` makes it the answer, and nothing new is posted.
  const form = openForm('Frost', { said: { title: 'Frost' }, newestID: 9, draftID: 7 })
  expect(await form.send()).toEqual({ ID: 7, title: 'Frost' })
  expect(posts).toHaveLength(1)
})

// `warned` marks the rows in which the entry does not say what is known to have been sent. Picking
// it there takes a second consent before it is overwritten.
test.each<[string, SentTry, string[], warned?: true]>([
  ['nothing is known of what was there before', { said: { title: 'Frost' } }, ['Frost']],
  ['nobody knows what was sent', { newestID: 6 }, ['Frost'], true],
  ['it was made long before that', { said: { title: 'Frost' }, newestID: 6, time: 7200 }, ['Frost']],
  ["the phone's clock is days off", { said: { title: 'Frost' }, newestID: 6, time: 200_000 }, ['Frost']],
  ['there are two that say the same', { said: { title: 'Frost' }, newestID: 6 }, ['Frost', 'Frost']],
  ['another one is there', { said: { title: 'Snow' }, newestID: 6 }, ['Frost'], true],
])('the member is asked where %s, and nothing is sent before that', async (_name, tried, offered, warned) => {
  for (const isThere of [true, false]) {
    // The first round may have noted these IDs as seen. Under another kind they are unknown again.
    kind += String(isThere)
    posts = offered.map((title, index) => ({ ID: 7 + index, title, time: 1 }))
    const form = openForm('Black ice', tried)
    const sending = form.send()
    const { subtitle, answers, tap } = await question()
    expect(subtitle).toContain('Black ice')
    expect(answers).toEqual([...offered, AS_NEW, 'Cancel'])
    expect(form.save).not.toHaveBeenCalled()
    tap(isThere ? 'Frost' : AS_NEW)
    if (isThere && warned) await answerWarning('Frost', 'overwrite')
    await sending
    // Where two are alike, the tap takes the first option, yet the change is expected in the
    // second post: 8 is offered before 7.
    expect(posts.map(({ title }) => title)).toEqual(
      isThere ? [...offered.slice(1), 'Black ice'] : [...offered, 'Black ice'],
    )
  }
})

// The pair of days is the harder one. `isSame` looks at the title alone, so the list does not tell
// which lamp has arrived, and still both days must be there at the end.
test.each(
  [
    { name: 'for two rooms', said: [['Lamp of 201'], ['Lamp of 202']] },
    {
      name: 'for two days, which others may change',
      said: [
        ['Lamp', 'today'],
        ['Lamp', 'tomorrow'],
      ],
    },
  ].flatMap((row) => [0, 1].flatMap((arrived) => [0, 1].map((first) => ({ ...row, arrived, first })))),
)(
  'two that are sent side by side $name are there once each: that with the index $arrived has arrived, and $first goes first',
  async ({ said, arrived, first }) => {
    knownEntries.note(kind, 7)
    const forms = said.map(([title, day]) => openForm(title, undefined, { day }))
    for (const [index, form] of forms.entries()) await loseFirst(form, index === arrived)
    for (const index of [first, 1 - first]) {
      // Unlike the ended app further up, the form comes back under its old ID here, so its try can
      // be told from that of the other form. Both indexes exist; the fallback is there for the
      // type.
      const { form, holder } = forms[index] ?? openForm()
      // The app has ended meanwhile.
      await openForm(form.title, copyOf(holder.tried ?? {}), { ID: holder.ID, day: form.day }).send()
    }
    expect(dialogs.top).toBeUndefined()
    expect(
      posts
        .slice(1)
        .map(({ title, day }) => [title, ...(day ? [day] : [])])
        .sort(),
    ).toEqual(said)
  },
)

test('two of the same words that are sent again at once do not both become the only one that has arrived', async () => {
  knownEntries.note(kind, 7)
  const forms = ['today', 'tomorrow'].map((day) => openForm('Lamp', undefined, { day }))
  for (const [index, form] of forms.entries()) await loseFirst(form, index === 0)
  // Both tries match the one new post, 8, and neither waits for the other. If each took it for its
  // own, one of the days would be missing.
  await Promise.all(forms.map(({ send }) => send()))
  expect(
    posts
      .slice(1)
      .map(({ day }) => day)
      .sort(),
  ).toEqual(['today', 'tomorrow'])
})

test('nobody is asked which of two is which, if they have sent both and neither has got an answer', async () => {
  knownEntries.note(kind, 7)
  const forms = ['today', 'tomorrow'].map((day) => openForm('Lamp', undefined, { day }))
  // They have arrived as 8 and 9 with the same title. Each form must end up with one of them,
  // without a question.
  for (const form of forms) await loseFirst(form, true)
  for (const { send } of forms) await send()
  expect(dialogs.top).toBeUndefined()
  expect(
    posts
      .slice(1)
      .map(({ day }) => day)
      .sort(),
  ).toEqual(['today', 'tomorrow'])
})

test('what was sent by a form that was given up since is not asked about', async () => {
  knownEntries.note(kind, 7)
  // Its entry, 8, is new to this phone, and its form is not sent again. The next form must neither
  // overwrite that entry nor ask about it.
  await loseFirst(openForm('Lamp of 201'), true)
  const next = openForm('Lamp of 202')
  await loseFirst(next)
  await next.send()
  expect(dialogs.top).toBeUndefined()
  expect(posts.map(({ title }) => title)).toEqual(['Frost', 'Lamp of 201', 'Lamp of 202'])
})

test('what was made days before the first try is not asked about', async () => {
  // Without a `newestID` the times decide: 1 lies far before 200 000. In the table further up the
  // same times do lead to a question, because there 7 is above the `newestID` 6.
  posts = [{ ID: 7, title: 'Frost', time: 1 }]
  await openForm('Frost', { said: { title: 'Frost' }, time: 200_000 }).send()
  expect(dialogs.top).toBeUndefined()
  expect(posts).toHaveLength(2)
})

test('an entry that the member points at gets all that they have sent, once they have seen what it says', async () => {
  posts = [{ ID: 7, title: 'Lamp of 201' }]
  const form = openForm('Lamp of 202', { said: { title: 'Lamp of 202' }, newestID: 6 })
  const sending = form.send()
  // Cancelling the warning leads back to the question, so it is answered twice. Until the member
  // agrees, nothing may be saved.
  for (const answer of ['cancel', 'overwrite'] as const) {
    expect(form.save).not.toHaveBeenCalled()
    ;(await question()).tap('Lamp of 201')
    await answerWarning('Lamp of 201', answer)
  }
  await sending
  expect(posts).toMatchObject([{ ID: 7, title: 'Lamp of 202' }])
})

test('an entry that the member points at can also stay as it is', async () => {
  posts = [{ ID: 7, title: 'Lamp of 201' }]
  const form = openForm('Lamp of 202', { said: { title: 'Lamp of 202' }, newestID: 6 })
  const sending = form.send()
  ;(await question()).tap('Lamp of 201')
  // The entry stays, `send` gives it back as its answer, and the words of the form are not saved.
  await answerWarning('Lamp of 201', 'discard')
  expect(await sending).toEqual({ ID: 7, title: 'Lamp of 201' })
  expect(form.save).not.toHaveBeenCalled()
})

test('a change of what has arrived is sent until it has got through', async () => {
  knownEntries.note(kind, 7)
  const form = openForm()
  await loseFirst(form, true)
  form.form.title = 'Black ice'
  form.save.mockImplementationOnce(lose)
  await expect(form.send()).rejects.toBeInstanceOf(LostAnswer)
  // The server may have the change by now, so taking it back is another one.
  form.form.title = 'Frost'
  await form.send()
  // `loseFirst` has cleared the first call, so these are the two changes, both of the entry that
  // `post` gave the ID 8. The second is sent although its words are those of the very first try.
  expect(form.save.mock.calls.map(([arrived]) => arrived?.ID)).toEqual([8, 8])
})

test('if the server refuses to change the entry, it is looked for anew', async () => {
  knownEntries.note(kind, 7)
  const form = openForm()
  await loseFirst(form, true)
  form.form.title = 'Black ice'
  form.save.mockRejectedValueOnce(failure({ status: 404 }))
  await expect(form.send()).rejects.toBeInstanceOf(HttpFailure)
  // The entry 8 is gone now. Had the try kept it as `arrived` after the 404, the next save would
  // be a change of something that no longer exists.
  posts.pop()
  await form.send()
  expect(form.save.mock.lastCall?.[0]).toBeUndefined()
})

test('putting the question away sends nothing, and it comes again', async () => {
  // An empty try still counts as one: something was sent, but nobody knows what. Dismissing the
  // question leaves the try with the holder, so the second round asks again.
  const form = openForm('Frost', {})
  for (let time = 0; time < 2; time++) {
    const sending = form.send()
    await question()
    dialogs.top?.dismiss()
    await expect(sending).rejects.toBeInstanceOf(DialogDismissed)
  }
  expect(form.save).not.toHaveBeenCalled()
})

test('without a list the member is asked whether to send it again', async () => {
  const form = openForm()
  await loseFirst(form)
  // One look at the list fails, so nothing tells whether the entry has arrived, and the member has
  // to decide.
  form.read.mockRejectedValueOnce(failure({ status: 403 }))
  const sending = form.send()
  await flushPromises()
  expect(form.save).not.toHaveBeenCalled()
  dialogs.top?.dismiss()
  await expect(sending).rejects.toBeInstanceOf(DialogDismissed)
})

const page = '<html>Bad Gateway</html>'

// The status alone does not decide. A 500 with an object is an answer, while a 500 with an empty
// body is a lost one, and so is a 200 that brings a page. A 504 is lost even with an object.
test.each([
  [504, {}, true],
  [200, page, true], // cut off, or not the server's
  [502, page, true],
  [500, '', true],
  [500, { hash: 'a1b2' }, false],
  ['refused', '', true], // an empty answer confirms nothing, and refuses nothing
  ['refused', { success: false }, false],
])('a failure with status %s and %j is a lost answer: %s', async (status, data, isLost) => {
  const { read, save, send } = openForm()
  // The look that opening the form may bring is not to be counted below.
  await flushPromises()
  read.mockClear()
  const reason = typeof status === 'number' ? failure({ status, data }) : new RefusedError(data)
  save.mockRejectedValueOnce(reason)
  await expect(send()).rejects.toSatisfy((caught) =>
    isLost ? caught instanceof LostAnswer : caught === reason,
  )
  // A refusal leaves nothing in doubt, so the next try goes out without a look at the list.
  if (!isLost) await send()
  expect(read.mock.calls.length > 0).toBe(isLost)
})

test('an edit takes over what others have done before each try, and tells that its entry is gone', async () => {
  const gone = new WordedFailure('Gone')
  const steps: string[] = []
  const catchUp = vi.fn(() => Promise.resolve(steps.push('read')))
  const save = vi.fn(() => Promise.resolve(steps.push('save')))
  const send = createOnce({ holder: newHolder(), newest: nothingNew, catchUp, send: save })
  save.mockImplementationOnce(lose)
  await expect(send()).rejects.toBeInstanceOf(LostAnswer)
  await send()
  // The lost first save leaves no `save` here, but its `read` is there. The second try reads again
  // before it saves, and nobody is asked, since an edit can be repeated.
  expect(steps).toEqual(['read', 'read', 'save'])

  const refusal = failure({ status: 404 })
  save.mockRejectedValue(refusal)
  await expect(send()).rejects.toBe(refusal)
  // The first value is for the look before the save, the second for the one after the 404. That
  // one rejects with a `WordedFailure`, which the member hears in place of the bare refusal.
  catchUp.mockResolvedValueOnce(0).mockRejectedValueOnce(gone)
  await expect(send()).rejects.toBe(gone)
})

test('a step meets what its member has read, or is not sent, also when it is tried again', async () => {
  const changed = new WordedFailure('Changed')
  const catchUp = vi.fn(() => Promise.resolve())
  const save = vi.fn(lose)
  const send = createOnce({ holder: newHolder(), newest: nothingNew, catchUp, send: save })
  await expect(send()).rejects.toBeInstanceOf(LostAnswer)
  // `catchUp` runs before each sending, also when a try is repeated. Its rejection keeps the
  // second save from happening, so the count stays at 1.
  catchUp.mockRejectedValueOnce(changed)
  await expect(send()).rejects.toBe(changed)
  expect(save).toHaveBeenCalledTimes(1)
})

test('what the server has refused for want of a session is in doubt only from when it is sent again', async () => {
  const logIn = new DeferredWithUpdate<void>()
  onTestFinished(
    transport.intercept({
      // Plays the wait for a new login: the refused request goes out once more when `logIn`
      // resolves.
      onFailure: ({ config }) => logIn.promise.then(() => transport.send(config)),
    }),
  )
  const refusal = new DeferredWithUpdate<Response>()
  let isOver = true
  // While the session is over, the answer to the post is held back until the test gives it. Later
  // it never comes, so the try stays in doubt.
  const seen = fakeServer(({ path }) => {
    if (path !== 'news/create') return {}
    return isOver ? refusal.promise : new Promise(() => undefined)
  })
  const { holder, save, send } = openForm()
  save.mockImplementationOnce(() => ajax<Post>('news/create').post())
  // Not awaited, as the request that is sent anew never gets an answer.
  void send()
  await vi.waitUntil(() => seen.length === 1)
  // What others send beside it says nothing about it.
  await ajax('comments/create').post()
  refusal.resolve(Response.json({}, { status: 401 }))
  // The 401 takes the try back, since what was refused has not arrived. The login request that
  // follows must not bring it back.
  await vi.waitUntil(() => !holder.tried)
  await ajax('user/json-login').post()
  expect(holder.tried).toBeUndefined()

  isOver = false
  logIn.resolve()
  // The fourth request is the post sent anew, after the first post, the comment and the login.
  // With it the try is noted again.
  await vi.waitUntil(() => seen.length === 4)
  expect(holder.tried?.said).toEqual({ title: 'Frost' })
})
