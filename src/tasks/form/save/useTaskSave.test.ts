/*
 * Runs the save of a task form against a simulated server, from the checklist through its
 * attachment to the item itself. `openForm` builds the form, its draft saving and its submit from
 * the real modules, and hands out the table of answers. A test swaps an answer in that table to
 * make one step fail or hang, then reads the requests sent, the alerts shown and whether the form
 * was released.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { freshApp } from '@/core/session/testing/freshApp'
import { toTemplate, type WireTemplate } from '@/common/templates/templateRecord'
import { recordOf } from '@/lib/collections/recordOf'
import type { WireTask } from '../../item/wireTask'
// Compiled here, so that it does not count against the first test's time.
import '@/common/templates/form/useFormTemplates'
import '../state/createForm'
import './useTaskSave'

const NOT_SAVED = 'Sorry, saving the entry failed. You can inform the support team.'
const broken = () => Response.json({}, { status: 500 })
const saved = { success: true, event: { taskID: 3, dayID: 0, zubID: 5, type: 'TASK' } }
const trees = ['roomLocation/get', 'repairTypes/get', 'guestRequestTypes/get', 'tasks2/categories']

// Nothing that one test has stored locally may reach the next.
beforeEach(() => localStorage.clear())

const hiddenItem: WireTask = {
  taskID: 60,
  dayID: 0,
  zubID: 5,
  type: 'TASK_TEMPLATE',
  deadline: 2000,
  isPublic: 1,
  realRecipients: { user: [7] },
  options: { finishType: 'one' },
}

/** A task with a checklist, ready to be saved: a new one, or that of a continued draft. */
async function openForm(draft?: WireTemplate) {
  // Answers are looked up by endpoint, and the tests change this very object while the app runs.
  // The checklist answers under two paths, without and with its ID 9.
  const server: Record<string, unknown> = {
    'zub.json': {
      success: true,
      zubs: { 5: { ID: 5, products: ['tasks2', 'tmChecklists', 'tmTemplates'] } },
    },
    'user/rightInfo.json': { success: true, rights: {} },
    ...recordOf(trees, () => ({ success: true })),
    'tm2/checklists/save': { success: true, checklist: { ID: 9, quests: [{ ID: 1, quest: 'Air it' }] } },
    'tm2/checklists/save/9': { success: true, checklist: { ID: 9, quests: [{ ID: 1, quest: 'Air it' }] } },
    'tasks/attachement/getTicket': { success: true, ticket: 't' },
    'tasks/attachement/addRef': { success: true, files: [{ ID: 1, title: '', role: 'checklist' }] },
    'tasks2/edit': saved,
    'templates/editTemplate_task': { success: true, template: { ID: 50, isDraft: true } },
    'templates/deleteDraft': { success: true },
  }
  const app = await freshApp(server)
  await app.logIn()
  const { quivoraIntent } = await import('@/shell/intents/quivoraIntent')
  // The draft travels as an intent, and the address carries the ID of that intent together with
  // the hidden item 60.
  const draftIntent = draft && quivoraIntent.create('editDraft', { draft: toTemplate(draft) })
  const draftQuery = draftIntent ? `&taskID=60&dayID=0&draftIntentID=${draftIntent.id}` : ''
  await app.router.push(`/form?type=TASK&zubID=5${draftQuery}`)
  const alert = vi.fn()
  vi.stubGlobal('alert', alert)

  const { useFormTemplates } = await import('@/common/templates/form/useFormTemplates')
  const { appHistory } = await import('@/core/navigation/appHistory')
  const { createForm } = await import('../state/createForm')
  const { readFormParams } = await import('../state/formParams')
  const { draftSaver, useTaskSave } = await import('./useTaskSave')
  const { state, attachments, filler } = createForm(readFormParams())
  await filler.startNew()
  const item = { ID: 0, quests: [{ quest: 'Air it' }] }
  const { toTask } = await import('../../item/toTask')
  // The adopted checklist has the ID 0, so it still has to be stored before the item can refer to
  // it.
  attachments.adopt(
    toTask({ zubID: 5, type: 'TASK', attachements: [{ ID: 1, title: '', role: 'checklist', item }] }),
  )
  // A continued draft takes its fields from the hidden item, not from the item that it once was an
  // edit of.
  if (draft) filler.apply({ event: toTask(hiddenItem) })
  state.form.headline = 'Prepare the suite'

  // The composables run outside a component, so this scope holds their effects and ends them with
  // the test.
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const parts = scope.run(() => {
    // Draft and save work on the same `state` and share `templates`, through which a save learns
    // of a draft under way.
    const submitForTemplate = draftSaver(state)
    const prepareFiles = () => attachments.prepare(true)
    const templates = useFormTemplates({ kind: 'task', loader: vi.fn(), prepareFiles, submitForTemplate })
    const save = useTaskSave(state, {
      attachments,
      templates,
      whenLinked: () => Promise.resolve(),
      dataTypeID: () => undefined,
      onInvalid: vi.fn(),
    })
    return { templates, save }
  })
  if (!parts) throw new Error('The form did not open')
  // These two calls mark a form that has been let go: one leaves the history entry, the other ends
  // the draft handling.
  const released = [vi.spyOn(appHistory, 'leaveTo'), vi.spyOn(parts.templates, 'finish')]
  return {
    ...app,
    ...parts,
    attachments,
    server,
    alert,
    // Gives the calls of `leaveTo` and of `finish`, in that order: [0, 0] while the form is still
    // held, [1, 1] after one successful save.
    releases: () => released.map(({ mock }) => mock.calls.length),
  }
}

// The three endpoints are the successive steps of one save, so each row breaks it at a later
// point, with more already stored on the server.
test.each(['tm2/checklists/save', 'tasks/attachement/addRef', 'tasks2/edit'])(
  'a failure of %s is told, leaves history and guard alone, and can be tried again',
  async (endpoint) => {
    const { save, server, alert, releases } = await openForm()
    const working = server[endpoint]
    server[endpoint] = broken
    await save.submit()
    expect(alert).toHaveBeenCalledExactlyOnceWith(NOT_SAVED)
    expect(releases()).toEqual([0, 0])

    // The second attempt uses the same form, which shows that the failed one has left it fit to be
    // saved.
    server[endpoint] = working
    await save.submit()
    expect(releases()).toEqual([1, 1])
  },
)

test('a checklist that cannot be taken off stops the save, and is taken off by the next one', async () => {
  const { save, attachments, server, alert, releases, requestsTo } = await openForm()
  // Marks the adopted checklist as unwanted, so that the save has to remove its attachment first.
  Object.assign(attachments.checklistApi.value ?? {}, { noChecklist: true })
  server['tasks/attachement/remove'] = broken
  await save.submit()
  expect(alert).toHaveBeenCalledExactlyOnceWith(NOT_SAVED)
  expect(requestsTo('tasks2/edit')).toEqual([])

  server['tasks/attachement/remove'] = { success: true }
  await save.submit()
  // One removal failed and one succeeded. A single request here would mean that the second save
  // had forgotten the removal.
  expect(requestsTo('tasks/attachement/remove')).toHaveLength(2)
  expect(releases()).toEqual([1, 1])
})

// The draft was created at 1000. An original last changed at 900 is as the draft knew it, so item
// 3 on day 4 is edited. One changed at 1100 is newer than the draft, so a new item with the ID 0
// is made.
test.each([
  [900, { taskID: 3, dayID: 4, editMode: 'onlyMe' }],
  [1100, { taskID: 0 }],
])(
  'the draft of an edit changes its item, or makes a new one if that has changed since (%i)',
  async (originalLastChange, expected) => {
    // The original is item 3, while the draft's own fields lie in the hidden item 60. The save has
    // to address the former.
    const options = { isEdit: true, originalPostID: { taskID: 3, dayID: 4 }, originalTemplateID: 2 }
    const { save, requestsTo } = await openForm({
      ID: 50,
      itemType: 'task',
      itemID: 60,
      zubID: 5,
      createTime: 1000,
      isDraft: true,
      options,
      draft: { taskID: 60, originalLastChange },
    })
    await save.submit()
    expect(requestsTo('tasks2/edit')).toMatchObject([{ body: { editOptions: expected } }])
  },
)

test('a draft that the member asked for tells of its failure, a periodic one does not', async () => {
  const { templates, server, alert } = await openForm()
  server['tasks2/edit'] = broken
  // `true` marks the periodic save. Both kinds report `false`, but this one stays silent.
  expect(await templates.saveDraft(true)).toBe(false)
  expect(alert).not.toHaveBeenCalled()
  expect(await templates.saveDraft()).toBe(false)
  expect(alert).toHaveBeenCalledExactlyOnceWith(NOT_SAVED)
})

test('a save waits for the draft that is under way', async () => {
  const { templates, save, server, requestsTo } = await openForm()
  let release = () => {}
  // The answer is held back until `release` is called, which keeps the draft under way for as long
  // as the test needs.
  server['tasks2/edit'] = () => new Promise((resolve) => (release = () => resolve(saved)))
  void templates.saveDraft(true)
  // The draft's request must be out before the answer is swapped, or it would get the immediate
  // one and never hang.
  await vi.waitUntil(() => requestsTo('tasks2/edit').length)
  server['tasks2/edit'] = saved

  const saving = save.submit()
  // Gives the submit the chance to send too early. The count must still be one, that of the draft.
  await flushPromises()
  expect(requestsTo('tasks2/edit')).toHaveLength(1)
  release()
  await saving
  // The order matters: the hidden item of the draft first, then the task itself.
  expect(requestsTo('tasks2/edit')).toMatchObject([
    { body: { editOptions: { type: 'TASK_TEMPLATE' } } },
    { body: { editOptions: { type: 'TASK' } } },
  ])
})
