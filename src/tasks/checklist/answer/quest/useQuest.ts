import { computed, onBeforeUnmount, ref, watch } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { t } from '@/i18n/lang'
import { appEvents } from '@/platform/appEvents'
import { AIM_MS } from '@/ui/gestures/meantTaps'
import { requiresTag } from '../../engine/order'
import { pickOne } from '../../pickOne'
import type { QuestRecord, ResponseState } from '../../records'
import { isSettled, stateAfterTyping } from '../answerDraft'
import { isAnswerable, sendAnswer, type AnswerRequest, type AnswerResult } from '../answerQuest'
import type { StatusButton } from './statusButtons'
import { useAnswering } from '../useAnswering'

/** One row of the view: what it shows, and what a tap or an entry does. */
export function useQuest(quest: () => QuestRecord, focusField: () => void) {
  const { props, respond, createEntry, takesTap, allowCheck, possibleQuests } = useAnswering()
  const current = computed(() => props.api.currentResp(quest()))
  /** What was typed stays in the field when it could not be saved. */
  const storedInput = computed(() => (quest().unsaved ?? current.value).response ?? '')
  const input = ref(storedInput.value)
  let filledWith = input.value
  /** The answer that stood there when the member began to type. */
  let seen = current.value
  function fill(): void {
    input.value = filledWith = storedInput.value
    seen = current.value
  }
  // A colleague may answer while the member is still typing.
  watch([storedInput, current], ([text]) => {
    if (input.value === filledWith) fill()
    filledWith = text
  })
  /** A colleague's answer may come just before a tap that does not mean to take it back. */
  let answeredAt = -Infinity
  watch(
    () => current.value.state,
    () => (answeredAt = performance.now()),
  )
  const takes = (button?: string) => performance.now() > answeredAt + AIM_MS && takesTap(quest(), button)

  const isEdited = computed(() => input.value !== storedInput.value)

  const displayState = computed((): ResponseState => {
    const { state } = current.value
    if (isEdited.value && quest().response !== 'number') return stateAfterTyping(quest(), state, input.value)
    return state === 'process' && ['discarded', 'expired'].includes(props.taskStatus ?? '') ? 'unset' : state
  })

  function answer(request: AnswerRequest): AnswerResult {
    const outcome = respond(quest(), request)
    if (outcome !== 'mistyped') fill()
    return outcome
  }

  async function pickOption(): Promise<void> {
    if (!isAnswerable(props.api, quest())) return
    const options = (quest().meta.selectOptions ?? []).map((option) => ({ value: option, label: option }))
    const shown = current.value
    const response = await pickOne(t('Select answer', 'checklist'), options, shown.response)
    if (response !== undefined) answer({ state: 'done', response, userID: shown.userID, seen: shown })
  }

  function askForScan(): void {
    if (!isAnswerable(props.api, quest())) return
    if (quest().meta.tagRequired && props.onScanQr) props.onScanQr()
    else quest().errors = [t('Scan the tag at this checkpoint.', 'checklist')]
  }

  function toggle(): void {
    if (!allowCheck.value || !takes()) return
    const kind = quest().response
    if (requiresTag(quest())) askForScan()
    else if (isEdited.value) commit()
    // A number or an option would tick the quest again at once; a text stays.
    else if (isSettled(current.value.state))
      answer({ state: 'toggle', response: kind === 'number' || kind === 'select' ? '' : input.value })
    else if (kind === 'select' && !input.value) void pickOption()
    else {
      if (!input.value && (kind === 'required' || kind === 'number')) focusField()
      answer({ state: 'toggle', response: input.value })
    }
  }

  /** Answers with what was typed. */
  function commit(): AnswerResult {
    if (!isEdited.value) return 'unchanged'
    const state = stateAfterTyping(quest(), current.value.state, input.value)
    const response = input.value.trim()
    const outcome = answer({ state, response, seen })
    if (outcome === 'refused') props.api.offerWritten(quest(), { ...current.value, response })
    return outcome
  }
  onBeforeUnmount(() => {
    // Without the quest, its stored answer looks like typed text.
    if (input.value !== filledWith) commit()
  })

  // The phone may end the app without a word while the caret is in the field, or its member goes on there later.
  appEvents.on('pause', () => {
    const typed = input.value
    if (commit() !== 'refused') input.value = typed
  })

  const resend = useAction(async () => {
    const { unsaved } = quest()
    if (unsaved) await sendAnswer(props.api, quest(), unsaved, createEntry)
  })

  return {
    current,
    input,
    displayState,
    /** By a colleague. What has been typed meanwhile can still be handed in, and is then offered to be copied. */
    isTaken: computed(() => !isEdited.value && props.api.blockedByColleague(quest())),
    isPossible: computed(() => possibleQuests.value.has(quest())),
    delivery: computed(() => props.api.getDelivery(quest())),
    toggle,
    commit,
    pickOption,

    /** What was said about the last entry does not hold for the next. */
    forgetErrors: (): void => void (quest().errors = []),

    sendAgain: resend.run,
    isResending: resend.isBusy,

    /** The button that is lit takes the answer back. */
    press: ({ status, value }: StatusButton): void => {
      if (!takes(status)) return
      answer(current.value.state === status ? { state: 'unset' } : { state: status, response: value })
    },
  }
}
