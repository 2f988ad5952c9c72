import { ensureAsShown, readAgain, readsSame } from '@/common/sending/readAgain'
import { useActionFailure, useItemAction } from '@/common/item/useItemAction'
import { statedAbsence } from '@/core/http/meansNotFound'
import { user } from '@/core/session/user'
import { disableNotifications } from '@/shell/items/itemRead'
import { isAsked } from '../item/occurrences'
import { keyOf, type TaskActionRecord, type TaskKey, type TaskRecord } from '../item/taskRecord'
import type { ActionResult, AskForResult, ResultWrite } from '../result/actionResult'
import { confirmDiscardForAll, confirmIncompleteChecklist, discardsForAll } from './questions'
import { asStep, findOutcome, isStep, isTaken, readNow, sendAnswers, statusAction } from './statusAction'

/** What, where and by when, as a row names it. */
const TERMS = ['title', 'deadline', 'locationID', 'locExtra'] as const

interface StatusChangeHost {
  /** Shows the item as it is by now, before its member accepts that. */
  show: (item: TaskRecord) => unknown
  /** The item's own page, which says by itself when that has gone. Rows show no text. */
  isPage?: true
  /** Nothing where nobody is asked about the checklist, or there is none. */
  hasOpenQuests: (item: TaskRecord) => boolean | undefined
  changed: (item: TaskRecord, action: TaskActionRecord) => unknown
}

interface Change extends TaskKey {
  item: TaskRecord
  action: TaskActionRecord
}

/** The dialog brings the editor and the pickers with it, so it is loaded on first use. */
const askForResult: AskForResult = async (item, action, write) => {
  const { taskResultModal } = await import('../result/taskResultModal')
  return taskResultModal(item, action, write)
}

const needsInput = ({ needsResult, additionalFields }: TaskActionRecord) =>
  needsResult || additionalFields.length > 0

/** Gives the one way for a member to move an item on, in a list or its detail: with its questions and its result. */
export function useStatusChange({ show, isPage, hasOpenQuests, changed }: StatusChangeHost) {
  const terms = isPage ? [...TERMS, 'text' as const] : TERMS
  /** The member accepts what they have read. */
  async function ensureRead({ item, action }: Change): Promise<void> {
    const now = action.action === 'accept' && (await asStep(item, action, () => readNow(item)))
    if (!now) return
    await ensureAsShown(
      readAgain(Promise.resolve(now), ({ event }) => isAsked(event, item)),
      { isSame: ({ event }) => readsSame(event, item, terms), show: ({ event }) => show(event) },
    )
  }

  /** Colleagues may have answered the rest since the item was read, or added to it. */
  async function isIncomplete({ item, action }: Change, isShownSo: boolean): Promise<boolean> {
    const { getChecklistApi } = await import('../item/itemChecklist')
    await sendAnswers(item)
    const now = await readNow(item)
    if (!now) return isShownSo
    const isOpen =
      !isTaken(now.event, action) && Boolean(getChecklistApi({ item: now.event })?.getOpenQuests().length)
    if (isOpen && !isShownSo) await show(now.event)
    return isOpen
  }

  async function mayGoOn(wanted: Change): Promise<boolean> {
    const { item, action } = wanted
    const isShownOpen = action.action === 'do' ? hasOpenQuests(item) : undefined
    if (isShownOpen !== undefined && (await asStep(item, action, () => isIncomplete(wanted, isShownOpen))))
      return confirmIncompleteChecklist(item)
    return !discardsForAll(item, action, user.get().ID) || confirmDiscardForAll()
  }

  function follow(action: TaskActionRecord, now: TaskRecord): unknown {
    disableNotifications('tmEvent', { ...keyOf(now), eventID: now.eventID })
    return changed(now, action)
  }

  const writeOf = ({ item, action }: Change): ResultWrite => ({
    send: (result) => statusAction(item, action, result),
    findOut: (sent) => findOutcome(item, action, sent),
    isStep: isStep(action),
    after: (now) => follow(action, now),
  })

  const tellFailure = useActionFailure()
  const change = useItemAction(
    {
      nameOf: ({ item }) => item.title,
      async ask(wanted: Change): Promise<ActionResult | undefined> {
        if (!(await mayGoOn(wanted))) return undefined
        await asStep(wanted, wanted.action, () => sendAnswers(wanted))
        if (!needsInput(wanted.action)) return {}
        // Its sheet says no more of the item than the title.
        await ensureRead(wanted)
        return askForResult(wanted.item, wanted.action, writeOf(wanted))
      },
      catchUp: ensureRead,
      send: (wanted, result) => writeOf(wanted).send(result),
      findOut: (wanted, result) => writeOf(wanted).findOut(result),
      isStep: true,
      after: ({ action }, now) => follow(action, now),
    },
    (failure) => (isPage && statedAbsence(failure)) || tellFailure(failure),
  )
  return (item: TaskRecord, action: TaskActionRecord) => change.run({ ...keyOf(item), item, action })
}
