/*
 * Checks what happens to the steps that follow a saved entry when the network or the server gets
 * in the way. start() sets up a run of the app, and localStorage is what one run hands to the
 * next, so a test clears it before the first run and not between the two. The first test loses an
 * answer and lets a second run find out whether the step is still to be done. The second has the
 * server refuse the step, and the third checks that a checklist answer is noted from the item's
 * present state.
 */
import { expect, test, vi } from 'vitest'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'
import type { IntentInfos } from '@/shell/intents/quivoraIntent'
import type { ChecklistSubject } from '@/tasks/checklist/records'
// Compiled here, so that it does not count against the first test's time.
import '@/housekeeping/detail/checklists/workChecklists'
import '@/posts/handover/useHandoverChecklist'
import '@/tasks/result/waitingAction'

/**
 * The entry that has just been saved. Its taskID 40 differs from the 4 in key, which is the item
 * that the step refers back to, so a mix-up of the two would show.
 */
const saved = {
  success: true,
  event: { taskID: 40, dayID: 0, zubID: 5, type: 'TASK', title: 'Seal the door' },
}
const key = { taskID: 4, dayID: 0 }
/**
 * Proof that the follow-up has arrived: an attachment that points at the saved entry. The server
 * gives the ID as the text '40', whereas saved holds the number 40, so the comparison must bridge
 * the two.
 */
const reference = [{ ID: 1, title: '', role: 'TASK/followUp', item: { taskID: '40' } }]
const action = { action: 'do', userID: 7, text: '', needsResult: false }
const fields = [{ name: 'task', type: 'post', label: '', meta: { type: 'task' } }]
const followUpOf = { area: 'tasks', type: 'REPAIR', key, entryType: 'TASK' } as const

interface Case {
  infos: IntentInfos
  /**
   * The path of the request that carries out the step. It is the one that loses its answer or is
   * refused, and the one whose calls are counted.
   */
  sends: string
  /** What the server tells once that has arrived. */
  done: Record<string, unknown>
  /** A refusal is told. */
  isTold: boolean
}

/** Each says how it can be told that it has been done. */
const cases: [string, Case][] = [
  [
    'a link',
    {
      infos: { link: { ...key, linkNature: 'FOLLOWUP' } },
      sends: 'tasks2/addTaskLink',
      done: { 'tasks2/detail': { success: true, event: { ...saved.event, links: { origin: [key] } } } },
      isTold: true,
    },
  ],
  [
    'the follow-up of a task',
    {
      infos: { followUpOf },
      sends: 'tasks/attachement/addRef',
      done: { 'tasks2/detail': { success: true, event: { ...key, zubID: 5, attachements: reference } } },
      isTold: false,
    },
  ],
  [
    'the follow-up of a work',
    {
      infos: { followUpOf: { ...followUpOf, area: 'housekeeping', key: { ID: 4 } } },
      sends: 'housekeeping/attachement/addRef',
      done: { 'housekeeping/work/details': { success: true, work: { ID: 4, attachements: reference } } },
      isTold: false,
    },
  ],
  [
    'an action that has waited',
    {
      infos: { waitingAction: { item: key, action: { ...action, additionalFields: fields } } },
      sends: 'tasks2/doAction',
      done: {
        'tasks2/detail': {
          success: true,
          event: {
            ...key,
            zubID: 5,
            recipients: [{ recipientID: 7, stateString: 'done' }],
            history: [{ createrID: 7, result: '' }],
          },
        },
        'tasks2/addListingDetails.json': { success: true, actions: {} },
      },
      isTold: true,
    },
  ],
]

/** A run of the app, on what the former one has left. */
async function start(sends: string, answers: Record<string, unknown>) {
  const tickets = { 'tasks/attachement/getTicket': { ticket: 't' } }
  const ticketsOfWorks = { 'housekeeping/attachement/getTicket': { ticket: 't' } }
  const app = await freshApp({ ...tickets, ...ticketsOfWorks, ...answers })
  await app.logIn()
  // Imported after freshApp and the login, so that these modules are taken from this run and
  // startFollowing fills the steps that this whenSaved uses.
  const { startFollowing } = await import('./startFollowing')
  const { whenSaved } = await import('@/common/unsent/whenSaved')
  const { dialogs } = await import('@/ui/dialogs/dialogs')
  startFollowing()
  // What still waits to be done. The 7 in front is the ID of the member who is logged in, and a
  // missing key counts as nothing left.
  const left = () => JSON.parse(localStorage.getItem('7following') ?? '[]') as unknown[]
  return { whenSaved, dialogs, left, sent: () => app.requestsTo(sends), asked: app.requestsTo }
}

test.each(cases)('%s that may have arrived is looked for, and done if it is not there', async (_, one) => {
  // The same lost answer has two possible truths: the request got through, or it did not. The
  // sender can't tell them apart, so both are played.
  for (const hasArrived of [true, false]) {
    localStorage.clear()
    // Otherwise this run would go on trying beside the next one.
    const network = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    const first = await start(one.sends, { [one.sends]: noNetwork })
    first.whenSaved.carryOut(one.infos, saved)
    await vi.waitFor(() => expect(first.sent()).toHaveLength(1))
    // The step has to stay in the store after its failure, as this is all that the next run gets
    // to know of it.
    expect(first.left()).toHaveLength(1)
    network.mockRestore()

    const files = { success: true, files: reference, event: saved.event }
    // One answer that suits each of the looks: it names the item, with ID 4, but no link,
    // attachment, recipient or history, so nothing in it shows the step as done.
    const blank = { success: true, event: { ...saved.event, ...key }, work: { ID: 4 }, actions: {} }
    // Replaces the answer at each path of done by the blank one. The paths stay the same, so the
    // two rounds differ only in what the look finds.
    const now = Object.fromEntries(Object.keys(one.done).map((path) => [path, blank]))
    const next = await start(one.sends, { ...(hasArrived ? one.done : now), [one.sends]: files })
    void next.whenSaved.start()
    await vi.waitFor(() => expect(next.left()).toEqual([]))
    // If the look shows the step as done, sending it again would double it, hence 0. Otherwise it
    // is sent just once more.
    expect(next.sent()).toHaveLength(hasArrived ? 0 : 1)
  }
})

test.each(cases)('%s that is refused for good is not tried again', async (_, one) => {
  localStorage.clear()
  const app = await start(one.sends, { [one.sends]: Response.json({ success: false }, { status: 403 }) })
  app.whenSaved.carryOut(one.infos, saved)
  // Both are awaited together, since an empty store alone proves nothing: it is also empty before
  // the step has begun.
  await vi.waitFor(() => expect([app.sent().length, app.left()]).toEqual([1, []]))
  expect(app.dialogs.top !== undefined).toBe(one.isTold)
})

const quest = { ID: 2, checklistID: 1, quest: 'The linen is spotless', questType: 'status' }
const checklist = { ID: 1, quests: [quest] }
const given = { questID: 2, userID: 7, activeUserID: 7, state: 'problem', createTime: 10 } as const
/**
 * The same answer as given, but from time 20 instead of 10 and with a comment. This is how the
 * test recognises that the present state was read.
 */
const responses = [{ ...given, comment: 'Wine stain', createTime: 20 }]
const work = { ID: 4, works: [{ ID: 6, checklist, clResponses: responses }] }
const event = {
  ...key,
  zubID: 5,
  attachements: [{ role: 'checklist', item: checklist }],
  clResponses: responses,
}

/** Each with what its server tells of the item now. */
const checklists: [apiBase: string, subject: ChecklistSubject, item: string, path: string, now: object][] = [
  ['tm2/checklists', key, '4,0,,,', 'tasks2/detail', { event }],
  [
    'handover/checklists',
    { handoverID: 4 },
    ',,4,,',
    'handover.json/4',
    { handover: { ID: 4, checklist: { ...checklist, responses } } },
  ],
  [
    'housekeeping/checklists',
    { workGroupID: 4, workID: 6, labelID: null },
    ',,,6,',
    'housekeeping/work/details',
    { work },
  ],
]

test.each(checklists)(
  'an entry is noted at the answer as that is by now, unless its item is gone (%s)',
  async (apiBase, subject, item, path, now) => {
    // The state of things when the member answered, at time 10. The server tells of a response at
    // time 20, so this context is out of date by the time the step runs.
    const context = {
      checklistID: 1,
      item: subject,
      latestResponseCreateTime: 10,
      curQuestResponseTime: 10,
      ticket: undefined,
    }
    // The item text holds the subject's IDs by position: '4,0,,,' is taskID 4 with dayID 0,
    // whereas ',,,6,' is workID 6 in the fourth place.
    const answer = { item, apiBase, questName: quest.quest, response: given, context }
    const respond = `${apiBase}/respond`
    const zubs = { 5: { ID: 5, products: ['tmChecklists'] } }
    for (const isGone of [false, true]) {
      localStorage.clear()
      const app = await start(respond, {
        'zub.json': { success: true, zubs },
        [respond]: { success: true },
        [path]: isGone ? Response.json({ success: false }, { status: 403 }) : { success: true, ...now },
      })
      app.whenSaved.carryOut({ questAnswer: { kind: 'task', answer } }, saved)
      // Exactly one look at the item and an empty store: the step is over in both rounds, also
      // when the item is refused with 403.
      await vi.waitFor(() => expect([app.asked(path), app.left()]).toMatchObject([[{}], []]))
      if (isGone) {
        // For an item that is gone, no answer may be left in the queue, where it would wait for
        // something that can't be reached.
        expect(localStorage.getItem('7checklistAnswers')).toBeNull()
        continue
      }
      const meta = { itemType: 'task', itemID: 40 }
      // The comment exists only in the server's later response, and itemID 40 is the saved entry,
      // not the item 4 that holds the checklist.
      const noted = { questID: 2, state: 'problem', comment: 'Wine stain', meta }
      await vi.waitFor(() => expect(app.sent()).toMatchObject([{ body: noted }]))
    }
  },
)
