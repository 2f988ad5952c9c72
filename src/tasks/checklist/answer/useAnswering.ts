import { computed, inject, provide, shallowRef, watch, type InjectionKey } from 'vue'
import { nativeNfc } from '@/core/host/nativeNfc'
import { user } from '@/core/session/user'
import type { ChecklistApi } from '../engine/ChecklistApi'
import { requiresTag } from '../engine/order'
import { nameOf } from '../questTexts'
import type { QuestRecord } from '../records'
import { useIsFree } from '../useIsFree'
import { answerQuest, type AnswerRequest, type AnswerResult } from './answerQuest'
import { createEntryFromQuest } from './linkedEntries'

const SEND_LOCK_MS = 200
/** How late the second half of a double tap can be. */
const SECOND_TAP_MS = 500

export interface ChecklistViewProps {
  api: ChecklistApi
  /** The owning task's state: nothing shows as in progress in one that is discarded or expired. */
  taskStatus?: string
  /** Shows at each quest how many recipients have answered it. */
  showResults?: boolean
  /** What the reader sees in place of a quest's text, which may be a translation. */
  inWords?: (text: string) => string
  /** The heading, "Checklist" by default. */
  title?: string
  // Listeners taken as props, because a button is drawn only when the host can act on it.
  onScanQr?: () => unknown
  onScanNfc?: () => unknown
  onSetUp?: () => unknown
}

function createAnswering(props: ChecklistViewProps) {
  // By a clock that nobody can set.
  let sentAt = -Infinity
  let tapped: string | undefined

  /** Its negative answer calls for an entry, whose form takes the member away from here. */
  const reported = shallowRef<QuestRecord>()
  const isFree = useIsFree()
  watch(
    () => isFree.value && reported.value,
    (former) => {
      if (!former) return
      reported.value = undefined
      const quest = props.api.successorOf(former.ID, nameOf(former))
      if (quest && props.api.currentResp(quest).state === 'problem') createEntryFromQuest(props.api, quest)
    },
  )
  const createEntry = (_: ChecklistApi, quest: QuestRecord) => void (reported.value = quest)

  function respond(quest: QuestRecord, request: AnswerRequest): AnswerResult {
    if (!props.api.successorOf(quest.ID, nameOf(quest))) {
      props.api.tellGone(quest, { ...request, state: request.state === 'toggle' ? 'done' : request.state })
      return 'unchanged'
    }
    const outcome = answerQuest(props.api, quest, request, createEntry)
    if (outcome === 'sent') sentAt = performance.now()
    return outcome
  }

  /**
   * Whether a tap on that quest, or on that button of it, counts: the second half of a double tap must not take the
   * answer back. Only taps are dropped, never typed text.
   */
  function takesTap({ ID }: QuestRecord, button = ''): boolean {
    const target = `${ID} ${button}`
    if (performance.now() < sentAt + (target === tapped ? SECOND_TAP_MS : SEND_LOCK_MS)) return false
    tapped = target
    return true
  }

  const allowCheck = computed(() => props.api.allowCheck(user.get().ID, true))
  /** The checkpoints that a scan would pass now. */
  const scannable = computed(() => {
    const { api } = props
    if (!api.hasFixedOrder()) return api.checklist.quests.filter(requiresTag)
    const next = api.getNextCheckpoint()
    return next && next === api.getNextQuest() ? [next] : []
  })
  const canScanQR = computed(
    () => props.onScanQr !== undefined && scannable.value.some(({ meta }) => meta.tagRequired),
  )
  /** Can only be passed with a reason here. The panel leads to that, in place of its row. */
  const unscannable = computed(() =>
    allowCheck.value && !canScanQR.value && !nativeNfc.isAvailable
      ? scannable.value.find((quest) => props.api.currentResp(quest).state === 'unset')
      : undefined,
  )

  return {
    props,
    respond,
    createEntry,
    allowCheck,
    scannable,
    canScanQR,
    unscannable,
    possibleQuests: computed(() => new Set(props.api.getPossibleQuests().quests)),
    takesTap,
  }
}

export type Answering = ReturnType<typeof createAnswering>

const key: InjectionKey<Answering> = Symbol('answering')

/** What the rows of one checklist view share. */
export function provideAnswering(props: ChecklistViewProps): Answering {
  const answering = createAnswering(props)
  provide(key, answering)
  return answering
}

export function useAnswering(): Answering {
  const answering = inject(key)
  if (!answering) throw new Error('A quest is shown outside a checklist view')
  return answering
}
