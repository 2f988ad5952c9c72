/*
 * Runs the controller of the post form in a component that draws nothing, against made-up server
 * answers, and checks the state of the form and the requests it sends. `openForm` does the shared
 * work: it starts an app with the answers, logs in, goes to an address with an intent and waits
 * until the first load is over. The tests then change the form, submit it and look at the
 * requests, the errors and the calls of `leaveTo`. Many of them swap an entry of the returned
 * `server` on the way, so that a later request is answered differently.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import { toTemplate, type WireTemplate } from '@/common/templates/templateRecord'
import { anna, freshApp, noNetwork } from '@/core/session/testing/freshApp'
import type { PostKind } from '../post/postKinds'
// Compiled here, so that it does not count against the first test's time.
import './usePostFormCtrl'

const team = { ID: 3, name: 'Front office', zubID: 5, isPublic: 1 }
const recipients = [{ recipientType: 'group', recipientID: 3 }]
const post = {
  ID: 40,
  zubID: 5,
  title: 'Pool',
  text: '<p>Closed</p>',
  readPublic: 1,
  templateID: 2,
  recipients,
}
/**
 * The same item stands under the key of every kind, so one fixture answers for news, ideas and
 * handovers. Fields in `more` win over those of `post`, as `type: 'TEMPLATE'` does for a hidden
 * item.
 */
const stored = (ID: number, more = {}) => {
  const item = { ...post, ID, ...more }
  return { success: true, news: item, idea: item, handover: item }
}
const categories = { success: true, categories: [{ ID: 3, zubID: 5, name: 'Kitchen' }] }
/**
 * A refusal that blames the title alone, so the tests can expect exactly that field to be marked.
 */
const tooLong = {
  success: false,
  error: 'validationFailure',
  dataValidation: { fields: [{ name: 'title', valid: false }] },
}

// What one test leaves in the storage would otherwise be there when the next one opens its form.
beforeEach(() => localStorage.clear())

interface Opening {
  /** What the address says besides, as "&userID=8". */
  query?: string
  draft?: WireTemplate
  /** What the screen that asks for the post tells of it. */
  infos?: object
  /**
   * Laid over the default answers by address, so a test names only what differs. A value may also
   * be a function that gives the answer, or a promise of it, when the request comes.
   */
  answers?: Record<string, unknown>
}

async function openForm(
  kind: PostKind,
  address: string,
  { query = '', draft, infos, answers }: Opening = {},
) {
  // The rights allow hiding a post for news only. Ideas and handovers lack that right unless a
  // test replaces this answer.
  const server: Record<string, unknown> = {
    'group.json': { success: true, groups: { 3: team } },
    'user/rightInfo.json': { success: true, rights: { 5: { news: { private: 1 } } } },
    'ideas/categories.json': categories,
    'news.json/40': stored(40),
    'news.json/60': stored(60, { type: 'TEMPLATE' }),
    'ideas.json/40': stored(40, { categoryID: 3 }),
    'news/create': stored(41),
    'news/change/40': stored(40),
    'ideas/save': stored(40),
    'handover/create': stored(42),
    'handover/attachement/getTicket': { success: true, ticket: 't' },
    'handover/attachement/addRef': { success: true, files: [{ ID: 1, title: '', role: 'repair/origin' }] },
    'templates/editTemplate_news': { success: true, template: { ID: 50, isDraft: true } },
    'templates/editTemplate_idea': { success: true, template: { ID: 51, isDraft: true } },
    'templates/deleteDraft': { success: true },
    'postWriteLock/lock': { success: true },
    'postWriteLock/unlock': { success: true },
    ...answers,
  }
  const app = await freshApp(server)
  await app.logIn()
  const { quivoraIntent } = await import('@/shell/intents/quivoraIntent')
  const { appHistory } = await import('@/core/navigation/appHistory')
  // With a draft the address carries `draftIntentID`, and `infos` are not used.
  const intent = draft
    ? quivoraIntent.create('editDraft', { draft: toTemplate(draft) })
    : quivoraIntent.create('create_handover', infos)
  // The controller takes its parameters from the address, so the two patterns must be known to the
  // router before the push. `/news/create/5` gives the `zubID`, `/news/edit/40` the `id`.
  for (const path of ['/:area/create/:zubID', '/:area/edit/:id']) app.router.addRoute({ path, component: {} })
  await app.router.push(`${address}?${draft ? 'draftIntentID' : 'intentID'}=${intent.id}${query}`)
  // Stands in for leaving the form, so that the screen stays mounted after a save and the target
  // can be checked.
  const leaveTo = vi.spyOn(appHistory, 'leaveTo').mockResolvedValue()

  const { usePostFormCtrl } = await import('./usePostFormCtrl')
  const screen = mount(
    defineComponent({ setup: () => ({ ctrl: usePostFormCtrl(kind) }), render: () => null }),
  )
  onTestFinished(() => screen.unmount())
  const { ctrl } = screen.vm
  // Loading also ends when it has failed, so a returned form need not be shown yet.
  await vi.waitUntil(() => !ctrl.frame.start.isLoading.value)
  return { ...app, server, ctrl, intent, leaveTo }
}

type Form = Awaited<ReturnType<typeof openForm>>['ctrl']['form']

/**
 * Fills in just what a new post must have. With `public` at 1 the recipient is needed as well.
 */
const write = (form: Form) =>
  Object.assign(form, { title: 'Pool', text: '<p>Closed</p>', public: 1, recipientList: [team] })

// A number that the prepared answers do not cover, a word instead of a number, and an ID with
// encoded slashes, which must not reach the path of a request.
test.each(['/news/create/9', '/news/create/x', '/news/edit/..%2Fdelete%2F4'])(
  '%s sends nothing, and leads to the list',
  async (address) => {
    const { router, requestsTo } = await openForm('news', address)
    expect(router.currentRoute.value.path).toBe('/news')
    expect(requestsTo('news.json/..%2Fdelete%2F4')).toEqual([])
  },
)

test('a new post waits for what is missing, is sent once and gives way to the saved one', async () => {
  const { ctrl, requestsTo, leaveTo } = await openForm('news', '/news/create/5')
  // Nothing is chosen yet: -1 is below every real choice, which is why `isPublic` is among the
  // errors next.
  expect(ctrl.form.public).toBe(-1)
  await ctrl.submit()
  expect(Object.keys(ctrl.errors)).toEqual(['recipientList', 'isPublic', 'title', 'text'])

  write(ctrl.form)
  // Two submits at the same moment must end in one request, hence the list with a single body.
  await Promise.all([ctrl.submit(), ctrl.submit()])
  expect(requestsTo('news/create').map(({ body }) => body)).toEqual([
    {
      public: 1,
      title: 'Pool',
      text: '<p>Closed</p>',
      zubID: 5,
      recipientEdit: false,
      tags: '',
      recipients: [],
      groupRecipients: [3],
      publishTime: 'now',
      deactivate: '',
      silent: false,
    },
  ])
  expect(leaveTo).toHaveBeenCalledExactlyOnceWith('/news/detail/41', 1)
})

test('a member who may not keep an idea from the others starts with one for everybody', async () => {
  const { ctrl } = await openForm('idea', '/ideas/create/5')
  // The prepared rights do not let an idea be hidden, and nobody has touched the choice or the
  // recipients, so it moves from -1 to the `openTo` of ideas.
  expect(ctrl.form.public).toBe(2)
})

test.each<[PostKind, string]>([
  ['idea', '/ideas/create/5'],
  ['handover', '/handovers/create/5'],
])(
  'whoever hides a new %s hears of it if the rights come late, and forbid that, and it is not for everybody',
  async (kind, address) => {
    // Keeps the answer about the rights back until the test calls `answer`. The empty function
    // only fills the variable until the promise hands over its resolver.
    let answer: (rights: object) => void = () => undefined
    const late = new Promise<object>((resolve) => (answer = resolve))
    const { ctrl } = await openForm(kind, address, { answers: { 'user/rightInfo.json': () => late } })
    const { toast } = await import('@/ui/toast/toast')
    // Possible because the rights are still unknown. Once they arrive, the choice counts as made
    // by the member, so it becomes 1, open to the recipients, and not 2.
    ctrl.form.public = 0
    answer({ success: true, rights: { 5: {} } })
    await vi.waitFor(() => expect(ctrl.form.public).toBe(1))
    expect(toast.current?.text).toContain('Your rights do not allow this choice.')
  },
)

test('what the server refuses is in sight, also within a fold, and is spoken of until it is mended', async () => {
  // Tags lie within a fold that is closed at first, so this shows that the error opens it.
  const refusal = { ...tooLong, dataValidation: { fields: [{ name: 'tags', valid: false }] } }
  const { ctrl } = await openForm('news', '/news/edit/40', { answers: { 'news/change/40': refusal } })
  expect(ctrl.fold('accordionOptions').open).toBe(false)
  await ctrl.submit()
  expect([Object.keys(ctrl.errors), ctrl.fold('accordionOptions').open]).toEqual([['tags'], true])

  const { pageHeader } = await import('@/shell/header/pageHeader')
  const notice = () => pageHeader.state.action && pageHeader.state.action.notice
  expect(notice()).toMatch(/^The form is not valid/)
  // The clock may do that.
  ctrl.form.deactivateOn = 1_900_000_000
  // Gives watchers the chance to run. Without it the next check would pass even if any change at
  // all removed the notice.
  await nextTick()
  expect(notice()).toMatch(/^The form is not valid/)
  ctrl.form.tags = ['Pool']
  await vi.waitFor(() => expect(notice()).toBeUndefined())
})

// Each row names the case, the answer, the text of the dialog and the fields that are marked. An
// undefined text means that no dialog opens, because the error is shown at the field instead.
test.each([
  ['an answer that confirms nothing', {}, 'Submit not successful. Please contact the support team.', []],
  ['a refusal', { success: false }, 'Submit not successful. Please contact the support team.', []],
  ['a title that is too long', () => Response.json(tooLong, { status: 409 }), undefined, ['title']],
])('after %s the form keeps all, says so, and can be sent again', async (_, answer, text, fields) => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { ctrl, server, leaveTo, requestsTo } = await openForm('news', '/news/edit/40', {
    answers: { 'news/change/40': answer },
  })
  const { confirmModal } = await import('@/ui/dialogs/confirmModal')
  const open = vi.spyOn(confirmModal, 'open')
  await ctrl.submit()
  expect(Object.keys(ctrl.errors)).toEqual(fields)
  expect(open.mock.calls[0]?.[0].text).toBe(text)
  expect(leaveTo).not.toHaveBeenCalled()

  ctrl.form.title = 'Pool closed'
  await vi.waitFor(() => expect(ctrl.errors).toEqual({}))
  server['news/change/40'] = stored(40)
  await ctrl.submit()
  // One request was refused and one went through, but the form is left only once.
  expect(requestsTo('news/change/40')).toHaveLength(2)
  expect(leaveTo).toHaveBeenCalledExactlyOnceWith('/news/detail/40', 2)
})

// The third column is the address that has no network at first. The form must stay out of sight
// until a reload has brought that answer.
test.each<[PostKind, string, string, object, object]>([
  ['news', '/news/edit/40', 'news.json/40', stored(40), { title: 'Pool', recipientList: [team] }],
  ['idea', '/ideas/create/5', 'ideas/categories.json', categories, { title: '' }],
])('the %s form at %s waits for %s, and fills at the next try', async (kind, address, read, answer, form) => {
  const { ctrl, server } = await openForm(kind, address, { answers: { [read]: noNetwork } })
  expect(ctrl.frame.isShown.value).toBe(false)
  server[read] = answer
  await ctrl.frame.start.reload()
  expect(ctrl.frame.isShown.value).toBe(true)
  expect(ctrl.form).toMatchObject(form)
})

/**
 * The draft dates from 1000. An original last changed at 900 is older and can still be
 * overwritten; one changed at 1100 is newer, and the draft then becomes a post of its own.
 */
const draftOfEdit = (originalLastChange: number): WireTemplate => ({
  ID: 50,
  itemType: 'news',
  itemID: 60,
  zubID: 5,
  createTime: 1000,
  isDraft: true,
  options: { isEdit: true, originalPostID: 40, originalTemplateID: 2 },
  draft: { ID: 60, zubID: 5, originalLastChange },
})

/**
 * In seconds, like the times of the server: a day has 86,400 of them.
 */
const tomorrow = Date.now() / 1000 + 86_400

test.each([
  ['changes its post, which keeps its date', 900, {}, 'news/change/40', 'publication'],
  ['lets a planned post come out at once', 900, { createTime: tomorrow }, 'news/change/40', 'now'],
  ['makes a new post if that has changed since', 1100, {}, 'news/create', 'now'],
])('the draft of an edit %s', async (_, change, original, endpoint, publishTime) => {
  // The address names the hidden item 60, while the save has to go to the original, 40.
  const { ctrl, requestsTo } = await openForm('news', '/news/edit/60', {
    draft: draftOfEdit(change),
    answers: { 'news.json/40': stored(40, original) },
  })
  await ctrl.submit()
  expect(requestsTo(endpoint)).toMatchObject([{ body: { publishTime } }])
  // Polled, because the draft may be deleted only after the submit has returned.
  await expect.poll(() => requestsTo('templates/deleteDraft')).toMatchObject([{ body: { templateID: 50 } }])
})

test('the drafts of an edited idea change one hidden item, and the save the idea', async () => {
  const { ctrl, server, requestsTo } = await openForm('idea', '/ideas/edit/40')
  // From here a save answers with the hidden item. The second draft must therefore send 60, and
  // the real save must go back to 40.
  server['ideas/save'] = stored(60, { type: 'TEMPLATE' })
  await ctrl.frame.templates.saveDraft()
  await ctrl.frame.templates.saveDraft()
  server['ideas/save'] = stored(40)
  await ctrl.submit()
  expect(requestsTo('ideas/save').map(({ body }) => body)).toMatchObject([
    { ideaID: null, type: 'TEMPLATE', isDraft: true, createFromIdea: true },
    { ideaID: 60, type: 'TEMPLATE' },
    { ideaID: 40, silent: false, chosenCategoryName: 'Kitchen' },
  ])
})

// Without a user in the address the group of the template stays. With one, that member takes its
// place.
test.each([
  ['', { ID: 3 }],
  ['&userID=7', { ID: 7 }],
])('the default template of the handovers%s is for %j', async (query, recipient) => {
  const { ctrl } = await openForm('handover', '/handovers/create/5', {
    query,
    answers: {
      'zub.json': { success: true, zubs: { 5: { ID: 5, products: [], defaultHandoverTemplate: 2 } } },
      'templates/get.json': {
        success: true,
        template: { ID: 2, itemID: 60, itemType: 'handover', zubID: 5 },
      },
      'handover.json/60': stored(60, { type: 'TEMPLATE' }),
      'user/multiple.json': { success: true, users: [anna] },
    },
  })
  expect(ctrl.form).toMatchObject({ title: 'Pool', recipientList: [recipient] })
})

test('a handover that was asked for names its origin, and goes back to who asked', async () => {
  const subject = { itemType: 'repair', taskID: 8, dayID: 0 }
  // The address says 9 and the intent says 5. The answers are prepared for 5, and the intent is
  // the one that counts.
  const { ctrl, intent, leaveTo, requestsTo } = await openForm('handover', '/handovers/create/9', {
    infos: { zubID: 5, subject, preventOpening: true },
  })
  write(ctrl.form)
  await ctrl.submit()
  expect(requestsTo('handover/attachement/addRef')).toMatchObject([
    { body: { item: subject, role: 'repair/origin', hidden: true } },
  ])
  // The ticket is the link between the two requests: the reference is stored first, and the
  // handover then claims it.
  expect(requestsTo('handover/create')).toMatchObject([{ body: { ticket: 't' } }])
  await expect(intent.promise).resolves.toMatchObject({ handover: { ID: 42 } })
  expect(leaveTo).toHaveBeenCalledExactlyOnceWith('/home', 1)
})

test('a save does not wait for ever for the reference to what the handover comes from', async () => {
  const { ctrl, requestsTo } = await openForm('handover', '/handovers/create/5', {
    infos: { subject: { itemType: 'task', taskID: 3 } },
    answers: { 'handover/attachement/addRef': () => new Promise(() => undefined) },
  })
  write(ctrl.form)
  // Faked only after the form has opened, and only `setTimeout`, so that loading runs in real
  // time.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  // Not awaited yet: the save hangs on the reference until the clock has been moved on, so waiting
  // here would block the test.
  const saving = ctrl.submit()
  await vi.advanceTimersByTimeAsync(3000)
  await saving
  expect(requestsTo('handover/create')).toHaveLength(1)
})
