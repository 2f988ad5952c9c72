import { computed, onScopeDispose, shallowRef, toValue, type Ref } from 'vue'
import { unlessRefused } from '@/core/http/refusals'
import { activity } from '@/core/session/activity'
import { rootBus } from '@/lib/rootBus'
import { within } from '@/lib/within'
import { toNumber } from '@/lib/wire'
import { useOpenForm } from '@/ui/fields/openForms'
import type { LeftItem } from '../../form/kept/leftForms'
import type { TemplateKind } from '../kinds'
import {
  toDraftItem,
  toTemplate,
  type TemplateOptions,
  type TemplateRecord,
  type WireDraftItem,
} from '../templateRecord'
import { deleteDraft, editTemplate, fetchDrafts, isDraft, lookForDraft } from '../templatesApi'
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
  /** What the phone has kept of the form. */
  left?: Partial<LeftItem>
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
  /** The hidden item that has the form's files under `lastTicket`. */
  let hiddenItemID = continued && (continued.draft?.ID || continued.itemID)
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

  async function save(
    itemType: TemplateKind,
    isPeriodicSave: boolean,
    isOvertaken: () => boolean,
  ): Promise<boolean> {
    const known = host.draftFacts?.() ?? {}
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

    const mine = lastSavedDraft.value
    const recordID = mine && (mine.ID || (await fetchDrafts())?.find(isDraft(mine))?.ID)
    const content = {
      itemType,
      itemID: draft.ID,
      zubID: draft.zubID,
      options: { ...(isPeriodicSave && { isPeriodicSave }), ...options, ...saved.options },
    }
    // Noted before the request, since the record may arrive although its answer is lost.
    lastSavedDraft.value = { ...toTemplate({ ...content, ID: recordID ?? 0 }), draft }
    const record = await editTemplate(itemType, {
      ...content,
      templateID: recordID,
      title: '',
      description: '',
      userRights: null,
      groupRights: null,
      base: null,
      isDraft: true,
      categoryID,
    })
    if (isOvertaken()) {
      if (toValue(lastSavedDraft)?.ID !== record.ID) await unlessRefused(deleteDraft(record))
      return false
    }
    lastSavedDraft.value = { ...record, draft }
    if (open.tried) void sentDrafts.mark({ ...record, tried: open.tried })
    rootBus.emit('draftChange')
    return true
  }

  /** Lets go of a draft that another phone has changed, or deleted. A deleted one may have been sent from there. */
  async function leaveToOthers(): Promise<void> {
    const mine = lastSavedDraft.value
    const known = mine?.ID ? await lookForDraft(mine) : undefined
    if (!mine || !known || lastSavedDraft.value !== mine) return
    if (known.present && !known.isOthers) return
    if (!known.present) open.noteTry(open.tried ?? triedElsewhere(mine))
    lastSavedDraft.value = hiddenItemID = undefined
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
      const draft = lastSavedDraft.value
      lastSavedDraft.value = hiddenItemID = undefined
      if (draft) await sentDrafts.remove(draft)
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
    draftItem: () => lastSavedDraft.value?.itemID,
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
