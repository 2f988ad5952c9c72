/*
 * Runs the real form controller against a table of server answers and checks what a save requests,
 * what the member is told and when the screen is released. `openForm` logs in, opens a route and
 * mounts the controller, then hands out the table with the spies. The tests swap single answers in
 * that table between two attempts, which works only as long as `freshApp` looks them up at each
 * request.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { toTemplate, type WireTemplate } from '@/common/templates/templateRecord'
import { freshApp } from '@/core/session/testing/freshApp'
import { recordOf } from '@/lib/collections/recordOf'
import type { WireTask } from '../../item/wireTask'
// Compiled here, so that it does not count against the first test's time.
import '../useTasksCreateCtrl'

const NOT_SAVED = 'Sorry, saving the entry failed. You can inform the support team.'
/**
 * An empty body has no error codes and 500 is no lost connection, so `showSaveFailure` ends at its
 * general message. Being a function, it can give each request a new `Response`, whose body can be
 * read only once.
 */
const broken = () => Response.json({}, { status: 500 })
/**
 * The `taskID` must not be 0: `send` would drop the item, and `saveDraft` would throw.
 */
const saved = { success: true, event: { taskID: 3, dayID: 0, zubID: 5, type: 'TASK' } }
const trees = ['roomLocation/get', 'repairTypes/get', 'guestRequestTypes/get', 'tasks2/categories']

beforeEach(() => localStorage.clear())

/**
 * The ID of 0 stands for a checklist not saved yet. The server's answer gives it the ID 9, so
 * `openForm` has answers for both paths, with and without that ID.
 */
const checklist = { ID: 0, quests: [{ quest: 'Air it' }] }
const hiddenItem: WireTask = {
  taskID: 60,
  dayID: 0,
  zubID: 5,
  type: 'TASK_TEMPLATE',
  deadline: 2000,
  isPublic: 1,
  realRecipients: { user: [7] },
  options: { finishType: 'one' },
  attachements: [{ ID: 1, title: '', role: 'checklist', item: checklist }],
}

/** A task with a checklist, ready to be saved: a new one from a template, or that of a continued draft. */
async function openForm(draft?: WireTemplate) {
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
    'tasks2/detail': { success: true, event: hiddenItem },
    'templates/get.json': { success: true, template: { ID: 2, itemID: 60, itemType: 'task', zubID: 5 } },
    'postWriteLock/lock': { success: true },
    'postWriteLock/unlock': { success: true },
    'templates/editTemplate_task': { success: true, template: { ID: 50, isDraft: true } },
    'templates/deleteDraft': { success: true },
  }
  const app = await freshApp(server)
  await app.logIn()
  const { quivoraIntent } = await import('@/shell/intents/quivoraIntent')
  // The intent has to exist before the navigation, which carries its ID in the query. Without a
  // draft, the form opens from template 2 instead.
  const draftIntent = draft && quivoraIntent.create('editDraft', { draft: toTemplate(draft) })
  for (const path of ['/tasks/create/:zubID', '/tasks/edit/:taskID/:dayID'])
    app.router.addRoute({ path, component: {} })
  await app.router.push(
    draftIntent ? `/tasks/edit/60/0?draftIntentID=${draftIntent.id}` : '/tasks/create/5?useTemplateID=2',
  )
  const alert = vi.fn()
  vi.stubGlobal('alert', alert)

  // Imported here along with the controller: the spy on `leaveTo` counts only if both use the same
  // instance of `appHistory`.
  const { appHistory } = await import('@/core/navigation/appHistory')
  const { useTasksCreateCtrl } = await import('../useTasksCreateCtrl')
  // The controller needs a component's `setup` to run in, and nothing has to be drawn. Vue unwraps
  // only the top level of what `setup` returns, so refs within `ctrl` still need `.value`.
  const screen = mount(defineComponent({ setup: () => ({ ctrl: useTasksCreateCtrl() }), render: () => null }))
  onTestFinished(() => screen.unmount())
  const { ctrl } = screen.vm
  // The headline is set after loading, so that what the template or draft brings cannot replace
  // it.
  await vi.waitUntil(() => !ctrl.frame.start.isLoading.value)
  ctrl.form.headline = 'Prepare the suite'
  const { templates } = ctrl.frame
  // `leaveTo` is replaced and goes nowhere, while `finish` is only watched and still runs.
  // `releases()` gives their call counts in this order, so [1, 1] means left once and finished
  // once.
  const released = [vi.spyOn(appHistory, 'leaveTo').mockResolvedValue(), vi.spyOn(templates, 'finish')]
  return {
    ...app,
    server,
    alert,
    ctrl,
    templates,
    releases: () => released.map(({ mock }) => mock.calls.length),
  }
}

test.each(['tm2/checklists/save', 'tasks/attachement/addRef', 'tasks2/edit'])(
  'a failure of %s is told, leaves history and guard alone, and can be tried again',
  async (endpoint) => {
    const { ctrl, server, alert, releases } = await openForm()
    const working = server[endpoint]
    server[endpoint] = broken
    await ctrl.submit()
    expect(alert).toHaveBeenCalledExactlyOnceWith(NOT_SAVED)
    expect(releases()).toEqual([0, 0])

    server[endpoint] = working
    await ctrl.submit()
    // One each, not two: the failed attempt added nothing to the counts.
    expect(releases()).toEqual([1, 1])
  },
)

test('a checklist that cannot be taken off stops the save, and is taken off by the next one', async () => {
  const { ctrl, server, alert, releases, requestsTo } = await openForm()
  Object.assign(ctrl.checklistApi ?? {}, { noChecklist: true })
  server['tasks/attachement/remove'] = broken
  await ctrl.submit()
  expect(alert).toHaveBeenCalledExactlyOnceWith(NOT_SAVED)
  // The item itself was not sent, so the removal has to come before `tasks2/edit` and stop the
  // save when it fails.
  expect(requestsTo('tasks2/edit')).toEqual([])

  server['tasks/attachement/remove'] = { success: true }
  await ctrl.submit()
  expect(requestsTo('tasks/attachement/remove')).toHaveLength(2)
  expect(releases()).toEqual([1, 1])
})

// The draft was made at 1000. An original last changed at 900 is still as the draft knew it and is
// edited under its own key; one changed at 1100 is newer, so the save makes a new item with the
// `taskID` 0.
test.each([
  [900, { taskID: 3, dayID: 4, editMode: 'onlyMe' }],
  [1100, { taskID: 0 }],
])(
  'the draft of an edit changes its item, or makes a new one if that has changed since (%i)',
  async (originalLastChange, expected) => {
    const options = { isEdit: true, originalPostID: { taskID: 3, dayID: 4 }, originalTemplateID: 2 }
    const { ctrl, server, requestsTo } = await openForm({
      ID: 50,
      itemType: 'task',
      itemID: 60,
      zubID: 5,
      createTime: 1000,
      isDraft: true,
      options,
      draft: { taskID: 60, originalLastChange },
    })
    // Swapped only now, because opening the draft has to read the hidden item 60, while the save
    // asks about the original, 3 on day 4.
    server['tasks2/detail'] = { success: true, event: { ...hiddenItem, taskID: 3, dayID: 4 } }
    await ctrl.submit()
    expect(requestsTo('tasks2/edit')).toMatchObject([{ body: { editOptions: expected } }])
  },
)

test('a draft that the member asked for tells of its failure, a periodic one does not', async () => {
  const { templates, server, alert } = await openForm()
  server['tasks2/edit'] = broken
  // `true` marks the periodic draft. Either kind resolves to `false` on failure instead of
  // rejecting.
  expect(await templates.saveDraft(true)).toBe(false)
  expect(alert).not.toHaveBeenCalled()
  expect(await templates.saveDraft()).toBe(false)
  expect(alert).toHaveBeenCalledExactlyOnceWith(NOT_SAVED)
})

test('a save waits for the draft that is under way', async () => {
  const { templates, ctrl, server, requestsTo } = await openForm()
  // The real `release` is put in place only when the request arrives, so the test has to wait for
  // that request before calling it.
  let release = () => {}
  server['tasks2/edit'] = () => new Promise((resolve) => (release = () => resolve(saved)))
  void templates.saveDraft(true)
  await vi.waitUntil(() => requestsTo('tasks2/edit').length)
  // Only the draft's request is held back; the one of the save is answered at once.
  server['tasks2/edit'] = saved

  const saving = ctrl.submit()
  // Gives the save the chance to send too early. Without this, the count of 1 would prove nothing.
  await flushPromises()
  expect(requestsTo('tasks2/edit')).toHaveLength(1)
  release()
  await saving
  // The stored kind tells the two apart: the draft went first as a template, then the task itself.
  expect(requestsTo('tasks2/edit')).toMatchObject([
    { body: { editOptions: { type: 'TASK_TEMPLATE' } } },
    { body: { editOptions: { type: 'TASK' } } },
  ])
})
