import { computed, onScopeDispose, shallowRef, type Ref } from 'vue'
import { activity } from '@/core/session/activity'
import { rootBus } from '@/lib/rootBus'
import { within } from '@/lib/within'
import { toNumber } from '@/lib/wire'
import { useOpenForm } from '@/ui/fields/openForms'
import type { LeftForm, LeftItem } from '../../form/leftForms'
import type { TemplateKind } from '../kinds'
import { toDraftItem, type TemplateOptions, type TemplateRecord, type WireDraftItem } from '../templateRecord'
import { deleteDraft, draftsInTime, editTemplate, fetchDrafts } from '../templatesApi'
import { sentDrafts, triedElsewhere } from '../drafts/sentDrafts'
import { describeDraft, type DraftFacts } from './draftRecord'

const DRAFT_PERIOD_MS = 60_000
/** After this time without an answer, a save no longer holds up the next one. */
const LONGEST_TURN_MS = 10_000

export interface DraftRequest {
  /** The timer has started this save, not the member, so a failure is not shown. */
  isPeriodicSave: boolean
  /** The hidden item of the draft so far, which this save changes. Without it the save makes a new one. */
  hiddenItemID?: number
  /** What `prepareFiles` has given. */
  ticket?: string | null
  templateID?: number
  /** The hidden item is to be made from the edited one. */
  isOfItem: boolean
}

/** The hidden item of a draft, with the kind's own options for its record. */
export interface DraftContent {
  item: WireDraftItem
  options?: TemplateOptions
}

export interface DraftHost {
  /** Saves the form, unchecked, as a hidden item. False on a failure, of which the form has told the member itself. */
  submitForTemplate: (request: DraftRequest) => Promise<DraftContent | false>
  /** Gives the ticket by which the save attaches the form's files. */
  prepareFiles?: () => Promise<string | null | undefined>
  draftFacts?: () => DraftFacts
  /** True while the form is being filled: the timer then lets its turn pass, as it does while the form is being sent. */
  isBusy?: () => boolean
  /** What was left of the form before. */
  left?: Partial<LeftItem> & Pick<LeftForm, 'tried'>
}

/** Keeps one draft of a form on the server: when asked, and every minute in which the member was active. */
export function useDraftSaving(
  kind: () => TemplateKind | undefined,
  host: DraftHost,
  { continued, template }: { continued?: TemplateRecord; template: Ref<TemplateRecord | null> },
) {
  const open = useOpenForm()
  if (continued) void sentDrafts.triedOf(continued).then((tried) => open.noteTry(open.tried ?? tried))
  const lastSavedDraft = shallowRef(continued ?? host.left?.draft)
  /** The template that each save names, unless it is from another zub. */
  const templateID = computed(() => {
    if (!template.value) return toNumber(continued?.options.originalTemplateID) || undefined
    return template.value.transfer ? undefined : template.value.ID
  })
  /** Known before the record is: if only the record's save fails, the next try makes no second item. */
  let hiddenItemID = continued && (continued.draft?.ID || continued.itemID)
  /** The first try to make the record, which may have arrived although no answer said so. */
  let firstTry: { itemID: number; recordID?: number } | undefined
  if (host.left?.triedItemID) firstTry = { itemID: host.left.triedItemID }
  /** The latest change of the record was not answered, so what it says by now may come from here. */
  let isUnconfirmed = false
  let lastTicket: string | null | undefined
  let queue: Promise<unknown> = Promise.resolve()
  let waiting = 0
  let isOver = false
  let latestStep = 0

  /**
   * One after the other, so that each step knows the record that the one before has made. `isOvertaken` says that a
   * later step has not waited for this one.
   */
  function inTurn<Result>(step: (isOvertaken: () => boolean) => Promise<Result>): Promise<Result> {
    waiting++
    const result = queue.then(() => {
      const number = ++latestStep
      return step(() => number !== latestStep)
    })
    queue = queue
      .then(() => within(LONGEST_TURN_MS, result))
      .catch(() => undefined)
      .finally(() => waiting--)
    return result
  }

  /** A draft of an edit stays one, though its form shows the hidden item in place of the edited one. */
  function facts(): DraftFacts {
    const { originalPostID, originalTemplateID, asked } = continued?.options ?? {}
    const edit = { editedItem: originalPostID, editedItemTemplateID: toNumber(originalTemplateID) }
    return { ...host.draftFacts?.(), ...(asked && { asked }), ...(originalPostID && edit) }
  }

  async function save(
    itemType: TemplateKind,
    isPeriodicSave: boolean,
    isOvertaken: () => boolean,
  ): Promise<boolean> {
    const known = facts()
    const { categoryID, options } = describeDraft(itemType, known, template.value)
    const ticket = await host.prepareFiles?.()
    // A new ticket attaches all files of the form again. The present hidden item would then hold them twice.
    if (lastTicket && lastTicket !== ticket) hiddenItemID = undefined
    const saved = await host.submitForTemplate({
      isPeriodicSave,
      hiddenItemID,
      ticket,
      templateID: templateID.value,
      isOfItem: Boolean(known.editedItem) && !(template.value && lastSavedDraft.value),
    })
    // Without its record, the hidden item of a late answer shows nowhere.
    if (!saved || isOvertaken()) return false
    const draft = toDraftItem(saved.item)
    hiddenItemID = draft.ID
    lastTicket = ticket

    const recordID = await findRecord()
    const attempt = (firstTry ??= { itemID: draft.ID })
    isUnconfirmed = true
    const record = await editTemplate(itemType, {
      templateID: recordID,
      title: '',
      description: '',
      userRights: null,
      groupRights: null,
      base: null,
      isDraft: true,
      categoryID,
      itemType,
      itemID: draft.ID,
      zubID: draft.zubID,
      options: { ...(isPeriodicSave && { isPeriodicSave }), ...options, ...saved.options },
    })
    if (isOvertaken()) {
      if (![lastSavedDraft.value?.ID, attempt.recordID].includes(record.ID)) await deleteDraft(record)
      return false
    }
    isUnconfirmed = false
    lastSavedDraft.value = { ...record, draft }
    if (open.tried) void sentDrafts.mark({ ID: record.ID, tried: open.tried })
    rootBus.emit('draftChange')
    return true
  }

  /**
   * What another phone has made of the draft is not this form's to overwrite or delete. If it is gone, it may have been sent
   * from there.
   */
  async function leaveToOthers(): Promise<void> {
    const mine = lastSavedDraft.value
    const drafts = mine && (await draftsInTime())
    if (!drafts || lastSavedDraft.value !== mine) return
    const present = drafts.find(({ ID }) => ID === mine.ID)
    if (present && (isUnconfirmed || !mine.createTime || present.createTime <= mine.createTime)) return
    if (!present) open.noteTry(open.tried ?? triedElsewhere(mine))
    lastSavedDraft.value = hiddenItemID = firstTry = undefined
  }

  async function findRecord(): Promise<number | undefined> {
    const attempt = lastSavedDraft.value ? undefined : firstTry
    if (attempt)
      attempt.recordID ??= (await fetchDrafts())?.find(({ itemID }) => itemID === attempt.itemID)?.ID
    return lastSavedDraft.value?.ID ?? attempt?.recordID
  }

  function saveDraft(isPeriodicSave = false): Promise<boolean> {
    return inTurn(async (isOvertaken) => {
      const itemType = kind()
      if (!itemType) return false
      await leaveToOthers()
      return save(itemType, isPeriodicSave, isOvertaken)
    })
  }

  function deleteCurrentDraft(): Promise<void> {
    return inTurn(async () => {
      await leaveToOthers()
      const ID = await findRecord()
      if (ID) await sentDrafts.remove(ID)
      lastSavedDraft.value = hiddenItemID = firstTry = undefined
    })
  }

  const timer = setInterval(() => {
    const wasActive = Date.now() - activity.lastActive < DRAFT_PERIOD_MS
    // A failure stays silent: the next turn tries again, and the form still holds everything.
    const isIdle = open.phase === 'editing' && !waiting && !host.isBusy?.()
    if (wasActive && isIdle && !isOver) saveDraft(true).catch(() => undefined)
  }, DRAFT_PERIOD_MS)
  onScopeDispose(() => clearInterval(timer))

  return {
    lastSavedDraft,
    templateID,
    /** The hidden item of a draft that is there only if the answer was lost. */
    /** The hidden item that the draft has now. */
    draftItem: () => hiddenItemID,
    triedItem: () => (lastSavedDraft.value ? undefined : firstTry?.itemID),
    saveDraft,
    deleteCurrentDraft,
    /** Before the form is sent. Waits no longer for a save than `LONGEST_TURN_MS`. */
    whenDraftSaved: (): Promise<unknown> => inTurn(leaveToOthers),
    /** The item is saved, or given up: nothing is drafted any more, and the draft goes. Never rejects. */
    finish(): Promise<void> {
      isOver = true
      return deleteCurrentDraft().catch((error: unknown) => console.warn('The draft was not deleted', error))
    },
  }
}
