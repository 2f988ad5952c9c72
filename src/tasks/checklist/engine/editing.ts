import type { UploadApi } from '@/common/uploads/uploads'
import { t } from '@/i18n/lang'
import { toggled } from '@/lib/collections/toggled'
import { toList, toNumber } from '@/lib/wire'
import type { ChecklistMode, ChecklistRecord, QuestRecord, QuestType, ResponseKind } from '../records'
import { postChecklist, readQuest, readQuestIds, type SaveReply, type WireChecklist } from '../wire'
import { mergeButtons, type AddButton } from './addButtons'
import type { ChecklistState } from './state'
import { succeed } from './succeed'
import { extendChecklistInfos, type OwningItem } from './storedOptions'
import { checkChecklist, isFilled } from './validation'

export const possibleNumberSteps = ['0.001', '0.01', '0.1', '0.2', '0.5', '1', '10', '100'] as const
const DEFAULT_NUMBER_STEP = '1'

/** A task's finish types stand for the three modes. */
const MODES: Partial<Record<string, ChecklistMode>> = {
  one: 'alone',
  all: 'each',
  coop: 'cooperative',
  alone: 'alone',
  each: 'each',
  cooperative: 'cooperative',
}

function initQuestMeta({ response, meta }: QuestRecord): void {
  if (response === 'number') meta.numberStep ||= DEFAULT_NUMBER_STEP
  if (response === 'select')
    meta.selectOptions ??= ['A', 'B'].map((letter) => `${t('Option', 'checklist')} ${letter}`)
}

interface SubmitOptions {
  /** Changes the stored checklist in place, instead of storing a new version. */
  keepList?: boolean
  allowEmptyQuests?: boolean
  isDraft?: boolean
  /**
   * Others go on answering the item's checklist until the item is saved. It stays the one that the next save names, so that
   * their answers carry over.
   */
  isForLater?: boolean
}

/** The operations that change the checklist itself. */
export function editing(state: ChecklistState) {
  const quests = () => state.checklist.quests
  const hasFlag = (flag: string) => state.checklist.flags?.includes(flag) ?? false

  function addQuest(
    text = '',
    response: ResponseKind = 'none',
    after?: QuestRecord | null,
    questType: QuestType = 'quest',
    offset = 0,
  ): QuestRecord {
    const forced = questType === 'measurement' ? 'number' : 'none'
    const quest = readQuest({ quest: text, questType, response: questType === 'quest' ? response : forced })
    if (questType === 'checkpoint') quest.meta.nfcRequired = true
    if (questType === 'status')
      quest.meta.statusOption = quests().findLast(({ meta }) => meta.statusOption)?.meta.statusOption ?? 'y/n'
    initQuestMeta(quest)

    const index = after ? quests().indexOf(after) + offset + 1 : quests().length
    quests().splice(index, 0, quest)
    // The list hands out the reactive form.
    return quests()[index] ?? quest
  }

  function addButtons(buttons: readonly AddButton[]): void {
    state.options.buttons = mergeButtons(state.options.buttons, buttons)
  }

  function validateChecklist(): boolean {
    state.checklistRevalidation = true
    state.checklistErrors = checkChecklist(state.checklist, state.showTitle)
    return state.checklistErrors.length === 0
  }

  return {
    changeChecklist(fields: Pick<ChecklistRecord, 'title' | 'fixedOrder' | 'transferResponses'>): void {
      Object.assign(state.checklist, fields)
    },
    /** Leaves the item without a checklist. */
    dropChecklist(): void {
      state.noChecklist = true
      state.checklist = { mode: state.checklist.mode, quests: [] }
    },
    setUploadApi: (uploadApi: UploadApi) => {
      state.uploadApi = uploadApi
    },
    /** For an edit, right before it is saved. */
    succeed(now: WireChecklist, before?: WireChecklist): void {
      state.checklist.ID = toNumber(now.ID)
      state.checklist.transferResponses ??= true
      state.checklist.quests = succeed(quests(), now, before)
    },
    extendChecklistInfos: (item: OwningItem) => extendChecklistInfos(state, item),

    /** Reads who fills in the checklist. With a `mode`, which may be a task's finish type, it sets that first. */
    checklistModeF(mode?: string | null): ChecklistMode | undefined {
      state.checklist.mode = MODES[mode ?? ''] ?? state.checklist.mode
      return state.checklist.mode
    },

    addButtons,
    getButtons: () => state.options.buttons,

    hasFlag,
    toggleFlag(flag: string): void {
      state.checklist.flags = toggled(state.checklist.flags ?? [], flag)
    },

    addQuest,
    initQuestMeta,
    hasQuestOfType: (questType: QuestType) => quests().some((quest) => quest.questType === questType),

    /** Adds an empty quest at the end of a checkpoint's section. */
    insertQuestAfterCheckpoint(checkpoint: QuestRecord, questType: QuestType): QuestRecord {
      const rest = quests().slice(quests().indexOf(checkpoint) + 1)
      const end = rest.findIndex((quest) => quest.questType === 'checkpoint')
      return addQuest('', 'none', checkpoint, questType, end < 0 ? rest.length : end)
    },

    /** `to` is the index at which the quest stands afterwards. */
    moveQuest(from: number, to: number): void {
      quests().splice(to, 0, ...quests().splice(from, 1))
    },

    removeQuest(quest: QuestRecord): boolean {
      const index = quests().indexOf(quest)
      if (index >= 0) quests().splice(index, 1)
      return index >= 0
    },

    validateChecklist,
    revalidateChecklist(): void {
      if (state.checklistRevalidation) validateChecklist()
    },

    /** Saves the checklist. A refusal rejects. */
    async submit({
      keepList = false,
      allowEmptyQuests = false,
      isDraft = false,
      isForLater = false,
    }: SubmitOptions = {}): Promise<SaveReply> {
      const { apiBase, subject, checklist } = state
      // The editor begins with rows that nobody may have filled. A draft comes back as it was left.
      const written = checklist.quests.filter((quest) => isDraft || quest.ID || isFilled(quest))
      const sent = { ...checklist, quests: written }
      const reply = await postChecklist(apiBase, subject, sent, { keepList, allowEmptyQuests, isDraft })
      if (isForLater) return reply
      const saved = toList(reply.checklist.quests).map(readQuestIds)
      checklist.ID = toNumber(reply.checklist.ID)
      for (const quest of checklist.quests.filter(({ ID }) => ID))
        Object.assign(
          quest,
          saved.find(({ formerQuestID }) => formerQuestID === quest.ID),
        )
      return reply
    },
  }
}
