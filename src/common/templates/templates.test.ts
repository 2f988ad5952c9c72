/*
 * Checks drafts and templates on two levels: the functions that turn records into options and
 * routes, and a create form that runs in a fresh app against a fake server. `openForm` sets up the
 * app, the answers and the form, and a test then replaces single answers to play a lost connection
 * or another phone. Results are read from the requests sent and from the calls of
 * `submitForTemplate`. The form lives in an effect scope, so stopping the scope is how a test ends
 * it.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'
import { routeForDraft } from './drafts/draftIntent'
import { describeDraft } from './form/draftRecord'
import type { DraftRequest } from './form/useDraftSaving'
import { toTemplate, type TemplateRecord, type WireTemplate } from './templateRecord'
import { fetchDrafts } from './templatesApi'

/**
 * The expected numbers below come from here: template 3, hidden item 30, zub 5, category 8.
 */
const wire = (fields: Partial<WireTemplate> = {}) => ({
  ID: 3,
  itemType: 'task',
  itemID: 30,
  zubID: 5,
  categoryID: 8,
  ...fields,
})
const record = (fields?: Partial<WireTemplate>) => toTemplate(wire(fields))

it('lists the drafts of every group, without the one that cannot be read', async () => {
  // One group is an array and the other an object by ID, with a null entry that must be skipped.
  // The text '4' has to come out as the number 4.
  fakeServer(() => Response.json({ drafts: { task: [wire()], news: { 7: wire({ ID: '4' }), 8: null } } }))
  expect((await fetchDrafts())?.map(({ ID }) => ID)).toEqual([3, 4])
})

describe('a draft record', () => {
  it('keeps the schedule fields that are set or false', () => {
    // `useRepeats` must survive although it is falsy, whereas `repeatEnd: 0` and `head` must go.
    // `deadlineOption` moves out of the fields to an option of its own.
    const tmObject = { deadlineOption: 'date', deadline: 99, useRepeats: false, repeatEnd: 0, head: 'x' }
    expect(describeDraft('task', { tmObject }, null).options).toEqual({
      isDraft: true,
      deadlineOption: 'date',
      tmFields: { deadline: 99, useRepeats: false },
    })
  })

  // The columns are the form's facts, its template, the expected category and the expected
  // options. A template ID of 0 leaves `originalTemplateID` out. In the last row the template
  // comes from a connected zub: its category 8 is noted as the origin, but the draft itself gets
  // 0.
  it.each([
    [{ editedItem: 4, editedItemTemplateID: 0 }, null, 0, { originalPostID: 4, isEdit: true }],
    [
      { editedItem: 4, editedItemTemplateID: 2 },
      record(),
      0,
      { originalPostID: 4, originalTemplateID: 2, isEdit: true },
    ],
    [{}, record(), 8, { originalTemplateID: 3, originalCategoryID: 8 }],
    [{}, record({ transfer: { ID: 1 } }), 0, { originalTemplateID: 3, originalCategoryID: 8 }],
  ])('is tied to its origin (%#)', (facts, template, categoryID, options) => {
    expect(describeDraft('news', facts, template)).toEqual({ categoryID, options })
  })

  // An edit path carries the hidden item 30, a create path the zub. In the third row the zub is
  // the draft item's 6, not the template's 5. The article's query has category 0, not the
  // template's 8.
  it.each<[Partial<WireTemplate>, string, object]>([
    [{ itemType: 'TODO_TEMPLATE', options: { isEdit: true } }, '/tasks/edit/30/0/onlyMe', { type: 'TASK' }],
    [{ itemType: 'EVENT', options: { isEdit: true, editMode: 'future' } }, '/calendar/edit/30/0/future', {}],
    [{ itemType: 'inspection', draft: { zubID: 6 } }, '/walk/create/6', { type: 'INSPECTION' }],
    [{ itemType: 'article', options: { isEdit: true } }, '/handbooks/edit/30', { categoryID: 0 }],
    [{ itemType: 'EVENT' }, '/calendar/createApp/5', {}],
  ])('%j is continued at %s', (fields, path, query) => {
    expect(routeForDraft(record(fields), 'i1')).toEqual({ path, query: { ...query, draftIntentID: 'i1' } })
  })
})

describe('a create form', () => {
  // Held in an object because each `openForm` puts a new scope in, and the clean-up must stop the
  // current one.
  const scope = { current: effectScope() }
  afterEach(() => {
    // Stopped before the real timers return, so that an interval is cleared on the same fake clock
    // that started it.
    scope.current.stop()
    vi.useRealTimers()
  })

  // `draft` is one to be continued and reaches the form through the route; `drafted` is handed
  // over directly, as what an earlier form has left.
  async function openForm(draft?: TemplateRecord, drafted?: TemplateRecord) {
    // Tests change this object after the app has started, and the next request gets the new
    // answer. The detail answer repeats the requested path, so that the loader can tell which item
    // was fetched.
    const server: Record<string, unknown> = {
      'zub.json': {
        success: true,
        zubs: { 5: { ID: 5, name: 'Seeblick', products: ['tasks2', 'tmTemplates'], defaultTaskTemplate: 3 } },
      },
      'templates/get.json': { success: true, template: wire() },
      'tasks2/detail': ({ path }: { path: string }) => ({ success: true, path }),
      'templates/editTemplate_task': { success: true, template: wire({ ID: 50, isDraft: true }) },
      'templates/deleteDraft': { success: true },
    }
    const app = await freshApp(server)
    await app.logIn()
    const { quivoraIntent } = await import('@/shell/intents/quivoraIntent')
    const { activity } = await import('@/core/session/activity')
    const { createFormInput } = await import('../form/formInput')
    const { useFormTemplates } = await import('./form/useFormTemplates')
    // The draft stays in the intent; the address carries just its ID, under the same name that
    // `routeForDraft` uses.
    if (draft) await app.router.push(`/form?draftIntentID=${quivoraIntent.create('editDraft', { draft }).id}`)

    // Timeouts stay real here, so that a test that does not step through them need not advance
    // them.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
    const loaded: string[] = []
    const hasEntries = { current: true }
    // 77 is the hidden item of a new draft, which is why later requests are expected to carry
    // `itemID: 77`.
    const submitForTemplate = vi.fn((_: DraftRequest) => Promise.resolve({ item: { taskID: 77, zubID: 5 } }))
    scope.current = effectScope()
    const form = scope.current.run(() =>
      useFormTemplates({
        kind: 'task',
        input: createFormInput(() => ({})),
        // The path is noted when the form runs the returned function, not when the answer arrives.
        // `loaded` thus lists what was really put into the form.
        loader: ({ path }: { path: string }) => Promise.resolve(() => void loaded.push(path)),
        submitForTemplate,
        left: { draft: drafted },
        hasEntries: () => hasEntries.current,
      }),
    )
    // `run` gives undefined for a stopped scope; the check also narrows the type for the code
    // below.
    if (!form) throw new Error('The form did not open')

    async function passMinute(wasActive: boolean) {
      // Puts the last activity in the middle of the minute that is about to pass. Without it, the
      // activity lies before that minute and the timer has nothing to save.
      if (wasActive) activity.lastActive = Date.now() + 30_000
      vi.advanceTimersByTime(60_000)
      // The timer only starts the save, so its end has to be awaited.
      await form?.whenDraftSaved()
    }
    return { ...app, server, form, loaded, submitForTemplate, hasEntries, passMinute }
  }

  it('has templates only for the kinds whose products the zub has', async () => {
    await openForm()
    const { templatesEnabled } = await import('./kinds')
    // "tm" needs no zub and is satisfied by the task product alone. "walk" fails for want of
    // "walkthroughs", "repair" is no kind, and zub 99 is unknown.
    const asked: [string, number?][] = [['task', 5], ['tm'], ['walk', 5], ['repair', 5], ['task', 99]]
    expect(asked.map((question) => templatesEnabled(...question))).toEqual([true, true, false, false, false])
  })

  it("starts from the zub's default, and keeps its template when the next one fails to load", async () => {
    const { form, loaded, server } = await openForm()
    // The zub's default is template 3, whose content is item 30, hence the first address. The
    // second template comes from a connected zub, which adds `connectID=9`.
    await form.initTemplates(5)
    await form.switchTemplate(record({ ID: 4, itemID: 40, transfer: { ID: 9 } }))
    expect(loaded).toEqual([
      'tasks2/detail?taskID=30&dayID=0&loadActions=false',
      'tasks2/detail?taskID=40&dayID=0&loadActions=false&connectID=9',
    ])
    // The ID stays unset for a template from a connected zub, although `template` holds the
    // record.
    expect(form.templateID.value).toBeUndefined()

    server['tasks2/detail'] = noNetwork
    // The failed load does not reject, and template 4 must stay because its content is still in
    // the form.
    await form.switchTemplate(3)
    expect(form.template.value?.ID).toBe(4)
  })

  it('makes one draft of overlapping saves, and deletes it at the end', async () => {
    const { form, submitForTemplate, requestsTo } = await openForm()
    // All three start without waiting for each other. The first save has no hidden item yet, and
    // the second must wait for its 77 and draft 50. `finish` must come after both, or a draft
    // would be left behind.
    await Promise.all([form.saveDraft(true), form.saveDraft(), form.finish()])
    expect(submitForTemplate.mock.calls.map(([{ hiddenItemID }]) => hiddenItemID)).toEqual([undefined, 77])
    expect(requestsTo('templates/editTemplate_task')[1]?.body).toMatchObject({ templateID: 50, itemID: 77 })
    expect(requestsTo('templates/deleteDraft').map(({ body }) => body)).toEqual([{ templateID: 50 }])
  })

  it('waits ten seconds for a save without an answer, which makes no second draft if it comes late', async () => {
    const { form, submitForTemplate, requestsTo } = await openForm()
    // Replaces the earlier fake clock by one that covers timeouts, so that the wait can be stepped
    // through.
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    let answerLate: () => void = () => undefined
    // Only the first call hangs until `answerLate` is called; the second one falls back to the
    // usual answer with 77.
    submitForTemplate.mockImplementationOnce(
      () => new Promise((resolve) => (answerLate = () => resolve({ item: { taskID: 66, zubID: 5 } }))),
    )
    const first = form.saveDraft(true)
    const second = form.saveDraft()
    // Just short of ten seconds the second save is still waiting, so one call has been made. The
    // next 200 ms pass the limit.
    await vi.advanceTimersByTimeAsync(9_900)
    expect(submitForTemplate).toHaveBeenCalledOnce()

    await vi.advanceTimersByTimeAsync(200)
    expect(await second).toBe(true)
    answerLate()
    // The overtaken save reports false, and its item 66 must not appear in a request: the single
    // draft is the one with 77.
    expect(await first).toBe(false)
    expect(requestsTo('templates/editTemplate_task').map(({ body }) => body)).toMatchObject([{ itemID: 77 }])
  })

  it('changes the draft whose answer was lost, and makes no second one', async () => {
    const { form, server, requestsTo } = await openForm()
    const made = server['templates/editTemplate_task']
    server['templates/editTemplate_task'] = noNetwork
    // The request fails, but the form cannot know whether the server has made the draft.
    await expect(form.saveDraft()).rejects.toBeDefined()
    server['templates/editTemplate_task'] = made
    // The list now shows that it was made. The next save finds draft 50 by its hidden item 77; the
    // other entry has item 30 and must not be taken.
    server['templates/drafts.json'] = {
      drafts: { task: [wire(), wire({ ID: 50, itemID: 77, isDraft: true })] },
    }
    await form.saveDraft()
    expect(requestsTo('templates/editTemplate_task').at(-1)?.body).toMatchObject({
      templateID: 50,
      itemID: 77,
    })
  })

  it('deletes a draft whose answer was lost with the app', async () => {
    // ID 0 stands for a draft whose own ID never arrived. Its hidden item 77 is known, which is
    // enough to find draft 50 in the list and delete it.
    const { form, server, requestsTo } = await openForm(
      undefined,
      record({ ID: 0, itemID: 77, isDraft: true }),
    )
    server['templates/drafts.json'] = { drafts: { task: [wire({ ID: 50, itemID: 77, isDraft: true })] } }
    await form.finish()
    expect(requestsTo('templates/deleteDraft').map(({ body }) => body)).toEqual([{ templateID: 50 }])
  })

  // The form holds the draft as of time 100. The same time in the list means that it is still this
  // form's to delete; 130 means that it was saved again elsewhere and must be kept. If it is gone
  // from the list, nothing is deleted, but the form is marked as possibly sent already.
  it.each([
    ['the last save has left', 100, [{ templateID: 50 }], false],
    ['another phone has continued', 130, [], false],
    ['another phone has sent or deleted', undefined, [], true],
  ])('takes a draft as %s it', async (_, createTime, deleted, isInDoubt) => {
    const { form, server, requestsTo } = await openForm(record({ ID: 50, isDraft: true, createTime: 100 }))
    server['templates/drafts.json'] = {
      drafts: { task: createTime ? [wire({ ID: 50, isDraft: true, createTime })] : [] },
    }
    // The comparison with the server's list has to be over before the form's state is read.
    await form.whenDraftSaved()
    const [open] = (await import('@/ui/fields/openForms')).openForms
    expect(open?.tried !== undefined).toBe(isInDoubt)
    await form.finish()
    expect(requestsTo('templates/deleteDraft').map(({ body }) => body)).toEqual(deleted)
  })

  // The record given to the second form says nothing of the attempt, so the note must have been
  // kept apart from it. The two are linked by draft 50, the ID that the server gives to the first
  // form's save.
  it('knows that what a draft says may have been saved, also when it is taken up again', async () => {
    const present = async () => [...(await import('@/ui/fields/openForms')).openForms][0]
    const { form } = await openForm()
    ;(await present())?.noteTry({ newestID: 8 })
    await form.saveDraft()
    scope.current.stop()
    await openForm(record({ ID: 50, isDraft: true }))
    // The note is taken up only after the form has opened.
    await flushPromises()
    expect((await present())?.tried).toEqual({ newestID: 8 })
  })

  it('saves a draft in each minute with activity, until it is finished', async () => {
    const { form, submitForTemplate, passMinute } = await openForm()
    // Of the three minutes just the first leads to a save: the second has no activity, and the
    // third comes after `finish`.
    await passMinute(true)
    await passMinute(false)
    await form.finish()
    await passMinute(true)
    expect(submitForTemplate.mock.calls).toEqual([[{ isPeriodicSave: true, isOfItem: false }]])
  })

  it.each([
    ['deletes', false, 1],
    ['keeps', true, 0],
  ])(
    '%s the draft that the timer has made when the form ends, with input: %s',
    async (_, isWritten, deletions) => {
      const { hasEntries, passMinute, requestsTo } = await openForm()
      await passMinute(true)
      // Set after the timer has made the draft: what counts is whether there are entries when the
      // form ends.
      hasEntries.current = isWritten
      scope.current.stop()
      // Stopping the scope does not wait for the deletion that it sets off.
      await flushPromises()
      expect(requestsTo('templates/deleteDraft')).toHaveLength(deletions)
    },
  )

  // The draft's content is in item 60. If that fails to load, the form is still empty, and a save
  // by the timer would replace the content with nothing.
  it('never overwrites a continued draft that it could not load', async () => {
    const { form, server, submitForTemplate, passMinute } = await openForm(
      record({ itemID: 60, isDraft: true }),
    )
    server['tasks2/detail'] = noNetwork
    await expect(form.initTemplates(5)).rejects.toBeDefined()
    await passMinute(true)
    expect(submitForTemplate).not.toHaveBeenCalled()
  })

  it('shows a continued draft in place of the default, and notices a changed original', async () => {
    // The original was changed at 1000, after the draft was saved at 900, which makes the
    // conflict. The times are text here, as the server may send them.
    const draft = record({ itemID: 60, createTime: '900', draft: { taskID: 60, originalLastChange: '1000' } })
    const { form, loaded } = await openForm(draft)
    await form.initTemplates(5)
    // A single address: the default's item 30 must not be loaded before or after the draft's.
    expect(loaded).toEqual(['tasks2/detail?taskID=60&dayID=0&loadActions=false'])
    expect(form.draftMergeConflict).toBe(true)
  })
})
