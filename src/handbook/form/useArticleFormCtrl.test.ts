/*
 * Runs the article form's controller against a fake server and checks which requests it sends,
 * what it asks the member and where it leads afterwards. Each test calls `openForm`, which starts
 * an app of its own from a table of answers, opens an address and returns the loaded controller.
 * The test then changes `ctrl.form` or the category, submits, and reads `requestsTo`, `leaveTo` or
 * `errors`. A submit that raises a question settles only after `answer` has closed the dialog, so
 * such a call is kept as a promise and awaited last.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import type { ConfirmHandle } from '@/ui/dialogs/confirmModal'
import { toTemplate, type WireTemplate } from '@/common/templates/templateRecord'
import { freshApp } from '@/core/session/testing/freshApp'
// Compiled here, so that it does not count against the first test's time.
import './useArticleFormCtrl'

const version = { version: 1, title: 'Pool', text: '<p>Closed</p>', createrID: 9 }
const article = { ID: 40, zubID: 5, categoryID: 61, templateID: 2, curentVersion: version }
/**
 * `more` replaces whole fields of the article and merges nothing below them, which is why `hidden`
 * spreads `version` again inside its own `curentVersion`.
 */
const stored = (ID: number, more = {}) => ({
  success: true,
  article: { ...article, ID, ...more },
  currentUserRights: { edit: 1 },
})
const hidden = (ID: number, title: string) =>
  stored(ID, {
    type: 'TEMPLATE',
    categoryID: 60,
    curentVersion: { ...version, title, text: `<p>${title}</p>` },
  })

const node = (ID: number, level: number, more = {}) => ({
  ID,
  zubID: 5,
  name: `Category ${ID}`,
  level,
  l: ID,
  r: ID,
  children: [],
  ...more,
})
/**
 * 61 is a plain category, 62 brings template 7, and 63 can be edited by user 999 alone, so the
 * member of these tests may not move an article there.
 */
const children = [
  node(61, 2),
  node(62, 2, { defaultTemplateID: 7 }),
  node(63, 2, { editPermission: { user: [999], groups: [] } }),
]
/**
 * A template holds no content itself but names the article that does: template 7 points to article
 * 70, so loading it puts the title "Recipe" into the form.
 */
const template = (ID: number, itemID: number) => ({
  success: true,
  template: { ID, itemID, itemType: 'article', zubID: 5, title: `Template ${ID}` },
})

beforeEach(() => localStorage.clear())

async function openForm(
  address: string,
  { draft, answers = {} }: { draft?: WireTemplate; answers?: object } = {},
) {
  // `answers` comes last and so replaces single entries. The same object is returned to the test,
  // which can still change an answer once the form is open.
  const server: Record<string, unknown> = {
    // Nobody is an administrator.
    'group2user.json': { success: true, group2user: {}, user2group: {} },
    'handbook/categories': { success: true, categories: { 5: node(60, 1, { children }) } },
    'article.json/40': stored(40),
    'article.json/60': stored(60, { type: 'TEMPLATE' }),
    'article.json/70': hidden(70, 'Recipe'),
    'templates/get.json': template(7, 70),
    'article/create': stored(41),
    'article/change/40': stored(40),
    'templates/editTemplate_article': { success: true, template: { ID: 50, isDraft: true } },
    'templates/deleteDraft': { success: true },
    'postWriteLock/lock': { success: true },
    'postWriteLock/unlock': { success: true },
    ...answers,
  }
  const app = await freshApp(server)
  await app.logIn()
  const { zubs } = await import('@/core/zubs/zubs')
  zubs.get()[5]?.products.push('handbook', 'articleTemplates')
  const { quivoraIntent } = await import('@/shell/intents/quivoraIntent')
  const { appHistory } = await import('@/core/navigation/appHistory')
  const { confirmModal } = await import('@/ui/dialogs/confirmModal')
  // The components stay empty because the routes are needed only to parse `zubID` and `articleID`
  // out of the address.
  for (const path of ['/handbooks/create/:zubID', '/handbooks/edit/:articleID'])
    app.router.addRoute({ path, component: {} })
  // A draft is handed over through an intent, and the address carries just its ID. Without a draft
  // the address is opened as it stands.
  const intent = draft && quivoraIntent.create('editDraft', { draft: toTemplate(draft) })
  await app.router.push(intent ? `${address}?draftIntentID=${intent.id}` : address)
  const leaveTo = vi.spyOn(appHistory, 'leaveTo').mockResolvedValue()
  // Taken before the spy is set: looked up inside the mock, `open` would be the mock itself and
  // call itself without end.
  const open = confirmModal.open.bind(confirmModal)
  const handles: ConfirmHandle[] = []
  const question = vi.spyOn(confirmModal, 'open').mockImplementation((config) => {
    const handle = open(config)
    handles.push(handle)
    return handle
  })

  const { useArticleFormCtrl } = await import('./useArticleFormCtrl')
  // The controller is made within a component's `setup`, so that its watchers belong to a
  // component and stop when the test unmounts it.
  const screen = mount(defineComponent({ setup: () => ({ ctrl: useArticleFormCtrl() }), render: () => null }))
  onTestFinished(() => screen.unmount())
  const { ctrl } = screen.vm
  await vi.waitUntil(() => !ctrl.frame.start.isLoading.value)

  /** Answers the question that is asked next with the button of that ID. */
  const answer = async (id: string) => {
    // The question may open some time after the submit, hence the wait. `shift` takes each handle
    // out, so the next call answers the next question and not the same one again.
    const dialog = await vi.waitUntil(() => handles.shift())
    dialog.close({ id, text: '' })
  }
  return { ...app, server, ctrl, leaveTo, question, answer }
}

// The second address holds encoded slashes, so its parameter reads as a path and not as a number.
// Neither address may open a form.
test.each(['/handbooks/create/9', '/handbooks/edit/..%2Fdelete%2F4'])(
  '%s sends nothing, and leads to the handbook',
  async (address) => {
    const { router, requestsTo } = await openForm(address)
    expect(router.currentRoute.value.path).toBe('/handbooks')
    expect(requestsTo('article.json/..%2Fdelete%2F4')).toEqual([])
  },
)

test('a new article without a category is saved in the main one only if that is meant', async () => {
  const { ctrl, requestsTo, answer, leaveTo } = await openForm('/handbooks/create/5')
  await ctrl.submit()
  expect(Object.keys(ctrl.errors)).toEqual(['title', 'text'])
  Object.assign(ctrl.form, { title: 'Pool', text: '<p>Closed</p>' })

  // Not awaited yet, because the submit waits for the answer given on the next line. The submit
  // above needed none: an invalid form is refused before any question.
  const first = ctrl.submit()
  await answer('cancel')
  await first
  expect(requestsTo('article/create')).toEqual([])
  // A refusal is not remembered, so the same question comes up again.
  const second = ctrl.submit()
  await answer('confirm')
  await second
  const [request] = requestsTo('article/create')
  expect(request?.body).toMatchObject({ title: 'Pool', zubID: 5 })
  // The main category is expressed by leaving the field out, not by sending null or 0.
  expect(request?.body).not.toHaveProperty('category')
  expect(leaveTo).toHaveBeenCalledExactlyOnceWith('/handbooks/detail/41', 1)
})

test('an unchanged article is saved at once as a minor change, and as a version at the second try', async () => {
  const { ctrl, requestsTo } = await openForm('/handbooks/edit/40')
  ctrl.form.newVersion = true
  // Setting `newVersion` triggers the watcher that resets `isUnchanged`, and Vue runs it later.
  // Without this wait it could clear the flag that the submit is about to set.
  await nextTick()
  await ctrl.submit()
  expect(ctrl.isUnchanged).toBe(true)
  expect(requestsTo('article/change/40')).toEqual([])
  // The check for changes happens once per form, so the same input passes now.
  await ctrl.submit()
  expect(requestsTo('article/change/40')).toMatchObject([{ body: { newVersion: true, category: 61 } }])

  // Without `newVersion` there is no check for changes, and the first submit sends the article.
  const minor = await openForm('/handbooks/edit/40')
  await minor.ctrl.submit()
  const [request] = minor.requestsTo('article/change/40')
  expect(request?.body).not.toHaveProperty('newVersion')
  expect(minor.leaveTo).toHaveBeenCalledExactlyOnceWith('/handbooks/detail/40', 2)
})

test('an answer that confirms nothing is a failure, and the form keeps all', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // The empty object has neither a success flag nor an article, although the request itself went
  // through.
  const answers = { 'article/change/40': {} }
  const { ctrl, question, leaveTo } = await openForm('/handbooks/edit/40', { answers })
  await ctrl.submit()
  // The failure is told through the same dialog as the questions, so the spy sees it as its first
  // call.
  expect(question.mock.calls[0]?.[0].text).toBe('Submit not successful. Please contact the support team.')
  expect(leaveTo).not.toHaveBeenCalled()
  expect(ctrl.form.title).toBe('Pool')
})

test('a category brings its template, or leaves the input as it is', async () => {
  const { ctrl, answer } = await openForm('/handbooks/create/5?categoryID=61')
  Object.assign(ctrl.form, { title: 'Soup', text: '<p>Hot</p>' })
  // The category is set before the question is asked, so "cancel" keeps the title and text but
  // does not take the new category back.
  const kept = ctrl.setCategory(62)
  await answer('cancel')
  await kept
  expect(ctrl.form).toMatchObject({ category: 62, title: 'Soup', text: '<p>Hot</p>' })

  // 61 has no template, so this asks nothing and can be awaited. It also makes template 7 differ
  // from the current default again, without which the next change would not ask.
  await ctrl.setCategory(61)
  const overwritten = ctrl.setCategory(62)
  await answer('confirm')
  await overwritten
  // Article 70 lies in category 60, yet the form stays in 62, the category that brought the
  // template.
  expect(ctrl.form).toMatchObject({ category: 62, title: 'Recipe', text: '<p>Recipe</p>' })
})

test('a category is checked only where the member wants to put the article', async () => {
  // The article already lies in 63, so leaving it there is no error. In the second form it comes
  // from 61, and the same category is refused.
  const { ctrl } = await openForm('/handbooks/edit/40', {
    answers: { 'article.json/40': stored(40, { categoryID: 63 }) },
  })
  await ctrl.submit()
  expect(ctrl.errors).toEqual({})
  const other = await openForm('/handbooks/edit/40')
  await other.ctrl.setCategory(63)
  await other.ctrl.submit()
  expect(Object.keys(other.ctrl.errors)).toEqual(['category'])
})

test.each([
  [7, 'edit', undefined],
  [8, 'edit', 'closed'],
  [8, 'approve', 'open'],
])('what member %i proposes is for whoever may %s: %s', async (createrID, right, revision) => {
  const pendingVersion = { ...version, version: 2, createrID, approval: 'pending' }
  // For "edit" the computed key repeats a right that is already there. "approve" adds a second
  // one, which alone turns "closed" into "open".
  const answer = { ...stored(40, { pendingVersion }), currentUserRights: { edit: 1, [right]: 1 } }
  const { ctrl } = await openForm('/handbooks/edit/40', { answers: { 'article.json/40': answer } })
  expect(ctrl.revision).toBe(revision)
})

/**
 * Item 60 is the hidden article that holds the draft's content, while 40 is the article being
 * edited. The draft dates from 1000, so a last change at 900 is older than it and one at 1100 is
 * newer.
 */
const draftOfEdit = (originalLastChange: number): WireTemplate => ({
  ID: 50,
  itemType: 'article',
  itemID: 60,
  zubID: 5,
  createTime: 1000,
  isDraft: true,
  options: { isEdit: true, originalPostID: 40, originalTemplateID: 2 },
  draft: { ID: 60, zubID: 5, originalLastChange },
})

test.each([
  [900, 'article/change/40'],
  [1100, 'article/create'],
])(
  'the draft of an edit changes its article, unless that has changed since (%i)',
  async (change, endpoint) => {
    // The address names the hidden article 60, but the save goes to 40, or creates an article if
    // 40 has changed since.
    const { ctrl, requestsTo } = await openForm('/handbooks/edit/60', { draft: draftOfEdit(change) })
    await ctrl.submit()
    expect(requestsTo(endpoint)).toHaveLength(1)
    // Polled, since the draft may be deleted only after the submit has settled.
    await expect.poll(() => requestsTo('templates/deleteDraft')).toMatchObject([{ body: { templateID: 50 } }])
  },
)

test('the drafts of an edit share one hidden article', async () => {
  const { ctrl, server, requestsTo } = await openForm('/handbooks/edit/40')
  // Replaced after opening, because the default answer would name article 41. The first save must
  // yield 60 for the second one to change `article/change/60`.
  server['article/create'] = stored(60, { type: 'TEMPLATE' })
  server['article/change/60'] = stored(60, { type: 'TEMPLATE' })
  await ctrl.frame.templates.saveDraft()
  await ctrl.frame.templates.saveDraft()
  expect(requestsTo('article/create')).toMatchObject([
    { body: { type: 'TEMPLATE', isDraft: true, createFromArticle: true } },
  ])
  expect(requestsTo('article/change/60')).toHaveLength(1)
  // The second request carries template 50, the ID that the server gave in its answer to the
  // first.
  expect(requestsTo('templates/editTemplate_article')).toMatchObject([
    { body: { itemID: 60, options: { originalPostID: 40, isEdit: true } } },
    { body: { templateID: 50 } },
  ])
})
