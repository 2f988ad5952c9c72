import { History, MessageSquareText, Paperclip, Undo2 } from 'lucide'
import { fileSourceModal } from '@/common/uploads/sources/fileSourceModal'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { openMenu } from '@/ui/dialogs/sheets'
import type { ChecklistApi } from '../../engine/ChecklistApi'
import { isCheckpoint } from '../../engine/order'
import { nameOf, stateLabel } from '../../questTexts'
import type { ChecklistResponseRecord, QuestRecord, ResponseState } from '../../records'
import { isAnswerable } from '../answerQuest'
import NoteSheet from './NoteSheet.vue'
import ResponseDetails from './ResponseDetails.vue'
import { stateLooks } from './stateLooks'
import type { Answering } from '../useAnswering'

export function responseDetails(api: ChecklistApi, quest: QuestRecord): void {
  dialogs.open(ResponseDetails, { api, firstQuestId: quest.ID })
}

/** The actions run later, when the host may have read the item again: each looks the quest up anew. */
export function openQuestMenu({ props, respond, allowCheck }: Answering, tapped: QuestRecord): Promise<void> {
  const quest = () => props.api.successorOf(tapped.ID, nameOf(tapped)) ?? tapped
  const current = () => props.api.currentResp(quest())
  const subtitle = nameOf(tapped)

  /** Gives what is wrong with the answer. */
  function setState(state: ResponseState, seen: ChecklistResponseRecord, comment?: string): string[] {
    const { response, userID } = current()
    respond(quest(), { state, response: state === 'unset' ? '' : response, userID, comment, seen })
    return quest().errors
  }

  function askForReason(state: ResponseState, label: string): void {
    if (!isAnswerable(props.api, quest())) return
    const seen = current()
    const save = (reason: string) => setState(state, seen, reason)
    dialogs.open(NoteSheet, { title: stateLabel(state), subtitle, label, text: seen.comment, save })
  }

  function editNote(): void {
    const seen = current()
    const save = (text: string) => {
      // The quest shows a refusal.
      props.api.addNote(quest(), text, seen).catch(() => undefined)
      return []
    }
    const label = t('Note', 'checklist')
    dialogs.open(NoteSheet, {
      title: t('Add note', 'checklist'),
      subtitle,
      label,
      text: seen.comment,
      save,
    })
  }

  const stateAction = (state: ResponseState, run: () => unknown): MenuAction => ({
    label: stateLabel(state),
    icon: stateLooks[state].icon ?? Undo2,
    run,
  })

  // A note or a photo goes out with the answer under it, which may be a colleague's by now.
  rootBus.emit('readAnew', 'outdated')
  const shown = current()
  const hasOwnButtons = tapped.questType === 'status'
  // "In progress" counts as an answer, and would get a member past a checkpoint without a scan or a reason.
  const states = [
    !isCheckpoint(tapped) && stateAction('process', () => setState('process', shown)),
    stateAction('problem', () => askForReason('problem', t('Please describe the problem', 'checklist'))),
    stateAction('skipped', () => askForReason('skipped', t('Please enter a reason', 'checklist'))),
    shown.state !== 'unset' && stateAction('unset', () => setState('unset', shown)),
  ].filter((action) => action !== false)

  /** A colleague may have answered since the menu was opened. */
  const unlessTaken = (run: () => unknown) => () => props.api.blockedByColleague(quest(), true) || run()
  const additions: MenuAction[] = [
    { label: t('Add note', 'checklist'), icon: MessageSquareText, run: unlessTaken(editNote) },
    {
      label: t('Add attachment', 'checklist'),
      icon: Paperclip,
      run: unlessTaken(() => fileSourceModal.open(props.api.generateUploadApiForQuest(quest()))),
    },
  ]
  const isOpen = allowCheck.value && !props.api.blockedByColleague(tapped)

  return openMenu(
    [
      ...(isOpen && !hasOwnButtons ? states : []),
      ...(isOpen ? additions : []),
      {
        label: t('Show history', 'checklist'),
        icon: History,
        run: () => responseDetails(props.api, quest()),
      },
    ],
    { title: subtitle },
  )
}
