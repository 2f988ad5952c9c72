/*
 * Drives the form in which a checklist is written: it gives an empty list its first rows, adds and
 * moves quests, and decides which one takes the focus. The interface comes as a function and is
 * asked anew at each use, so the code goes on with whichever one the host holds now. What the
 * member adds ends with the new quest's key in `focusedKey`, from which the view can tell the
 * field to focus.
 */
import { ArrowDown, ArrowUp, Plus, Trash2 } from 'lucide'
import { computed, proxyRefs, ref, watch } from 'vue'
import { t, tKey } from '@/i18n/lang'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { openMenu } from '@/ui/dialogs/sheets'
import type { ChecklistApi } from '../engine/ChecklistApi'
import { isCheckpoint } from '../engine/order'
import { hasLocation, hasText } from '../engine/validation'
import { pickOne } from '../pickOne'
import { nameOf } from '../questTexts'
import type { QuestRecord, QuestType } from '../records'
import { kindIcons } from './kindIcons'

const FIRST_ROWS = 3
const DEFAULT_KINDS: Partial<Record<string, QuestType>> = { WALK: 'checkpoint', INSPECTION: 'status' }

const isFilled = (quest: QuestRecord) => hasText(quest) || hasLocation(quest)

/** With `startsWriting`, the first quest takes the focus as soon as it is there. */
export function useChecklistFormCtrl(api: () => ChecklistApi, startsWriting: () => boolean) {
  const quests = () => api().checklist.quests
  // A subject of type WALK starts with checkpoints; one without a type, or with a type that has no
  // entry, gets plain quests.
  const defaultKind = computed(() => DEFAULT_KINDS[api().subject.type ?? ''] ?? 'quest')
  const buttons = computed(() =>
    [...api().getButtons()].sort((a, b) => (a.position ?? 0) - (b.position ?? 0)),
  )
  /** The quest that is being written, or whose field is to take the focus now. */
  const focusedKey = ref<number>()

  watch(
    [api, () => api().noChecklist],
    ([, isOff]) => {
      // Checked at the start and whenever the interface or the switch changes. A list that has
      // quests is left alone, so rows also come back when a list was emptied and is switched on
      // again later.
      if (isOff || quests().length) return
      for (let row = 0; row < FIRST_ROWS; row++) api().addQuest('', 'none', null, defaultKind.value)
      if (startsWriting()) focusedKey.value = quests()[0]?.key
    },
    { immediate: true },
  )

  // Once a save has been refused, each complaint goes as soon as its cause does.
  watch(
    () =>
      api().checklistErrors.length > 0 &&
      JSON.stringify([api().checklist.title, api().checklist.mode, quests()]),
    (now, before) => now && before && api().revalidateChecklist(),
  )

  function add(kind: QuestType): void {
    focusedKey.value = api().addQuest('', 'none', null, kind).key
  }

  async function showSelect(): Promise<void> {
    const options = buttons.value.map(({ questType, text }) => ({
      value: questType,
      label: tKey(text, 'checklist'),
      icon: kindIcons[questType],
    }))
    const kind = await pickOne(t('Add...', 'checklist'), options)
    if (kind) add(kind)
  }

  /** On to the next quest. Behind the last one, once that is filled, another starts. */
  function moveOn(quest: QuestRecord): void {
    // For the last of three quests, at index 2, this reads index 3 and finds nothing.
    const next = quests()[quests().indexOf(quest) + 1]
    if (next) focusedKey.value = next.key
    else if (isFilled(quest))
      focusedKey.value = api().addQuest('', quest.response, quest, defaultKind.value).key
  }

  /** Within the list, Tab goes from control to control as everywhere. */
  function onTab(event: KeyboardEvent, quest: QuestRecord): void {
    if (event.defaultPrevented || quest !== quests().at(-1) || !isFilled(quest)) return
    // Without this the browser would also move the focus by itself, away from the quest that
    // `moveOn` picks.
    event.preventDefault()
    moveOn(quest)
  }

  function openRowMenu(quest: QuestRecord): Promise<void> {
    const index = quests().indexOf(quest)
    const behindCheckpoint = buttons.value
      .filter(({ questType }) => isCheckpoint(quest) && questType !== 'checkpoint')
      .map(({ questType, text }): MenuAction => ({
        label: t('Add here: %type', 'checklist', { '%type': tKey(text, 'checklist') }),
        icon: Plus,
        run: () => (focusedKey.value = api().insertQuestAfterCheckpoint(quest, questType).key),
      }))
    // Both targets come from the index at the time of opening. At index 0, up leads to -1, where
    // there is no quest, so the entry is disabled; the same goes for down at the last index.
    const move = (label: string, icon: MenuAction['icon'], to: number): MenuAction => ({
      label,
      icon,
      disabled: !quests()[to],
      run: () => api().moveQuest(index, to),
    })
    return openMenu(
      [
        ...behindCheckpoint,
        move(t('Move up', 'checklist'), ArrowUp, index - 1),
        move(t('Move down', 'checklist'), ArrowDown, index + 1),
        { label: t('Remove', 'checklist'), icon: Trash2, danger: true, run: () => api().removeQuest(quest) },
      ],
      { title: nameOf(quest) },
    )
  }

  // Unwraps the refs: readers take `focusedKey` without `.value`, and writing to it sets the ref.
  return proxyRefs({ defaultKind, focusedKey, add, showSelect, moveOn, onTab, openRowMenu })
}
