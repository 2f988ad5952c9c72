/*
 * Puts a label's draft into words, as rows of a title and a value, and provides the choices and
 * repeat rules those words rest on. labelInWords goes through the draft and asks conditionRows for
 * the part that depends on the routines and the kind of room. The choices are looked up by the
 * draft's values, so a value and its wording come from one list. Texts are fetched when a function
 * is called, not when the module loads.
 */
import type { FormWords } from '@/common/form/formWords'
import type { RoutineRecord } from '@/common/housekeeping/setup/setupState'
import { translateSettingConditionToText } from '@/common/housekeeping/status/workStatusTexts'
import { getDateText } from '@/core/dates/dateTexts'
import { t, tKey, tn } from '@/i18n/lang'
import { repeatText, type RepeatOptions } from '@/shell/dateInputs/repeatRules'
import { chosenLabel, type Choice } from '@/ui/fields/choice'
import { etaToString, getCreditsWording } from '../../wording'
import { REPEAT_OPTIONS, repeatTextOf } from '../labelEntries'
import type { LabelScope } from '../labelsApi'
import { ROOM_CONDITIONS } from './conditions'
import type { IntervalDraft, LabelDraft, TimeWindow } from './labelDraft'
import type { RoomTypeKind } from './roomTypes'

export function priorityChoices(): Choice<string | null>[] {
  // Only the two ends have a wording of their own; 2 to 9 show the bare number.
  const ends = new Map([
    [1, t('1 (highest)', 'housekeeping')],
    [10, t('10 (lowest)', 'housekeeping')],
  ])
  const ranks = Array.from({ length: 10 }, (_, index) => index + 1)
  // The values are strings, "1" to "10", and null for none. chosenLabel looks up the draft's
  // priority among them, so the draft has to hold the same form.
  return [
    { value: null, label: t('None', 'housekeeping') },
    ...ranks.map((rank) => ({ value: String(rank), label: ends.get(rank) ?? String(rank) })),
  ]
}

/**
 * "all" stands for a draft that has no settingGroupType; labelInWords makes the same replacement
 * before it looks up the label.
 */
export const roomKindChoices = (): Choice<RoomTypeKind | 'all'>[] => [
  { value: 'all', label: t('All rooms', 'housekeeping') },
  { value: 'rooms', label: t('Selected room types', 'housekeeping') },
  { value: 'commonAreas', label: t('Common areas', 'housekeeping') },
]

export const daysText = (count: number): string =>
  tn('1 day', '%number days', count, 'housekeeping', { '%number': String(count) })

/**
 * Takes over the common repeat options and fixes the unit to days of the stay, the same type that
 * intervalInWords passes for the cleaning step.
 */
export const cleanEvery = (): RepeatOptions => ({
  ...REPEAT_OPTIONS,
  fixedRepeatType: 'stayDays',
  customText: t('Clean every %step %dayOrMonth', 'housekeeping'),
})
export const skipFirst = (): RepeatOptions => ({
  name: 'restrict',
  replaceRepeatTypes: [
    {
      value: 'daysAfterArrival',
      // The count chooses between singular and plural: 1 gives "Day after arrival", 3 gives "Days
      // after arrival".
      text: (count) => tn('Day after arrival', 'Days after arrival', count, 'housekeeping'),
    },
  ],
  fixedRepeatType: 'daysAfterArrival',
  customText: t('Skip cleaning for at least %step %dayOrMonth', 'housekeeping'),
})

/** The conditions under which the label can apply in a routine. None while it does not. */
export function conditionRows(draft: LabelDraft, { ID, name }: RoutineRecord, scope: LabelScope) {
  // A draft without a type is treated as one for rooms and gets three rows, for arrival, stay and
  // departure. Common areas and assets get one row, and both take it from the "commonArea" entry.
  const { settingGroupType = 'rooms', activeRoutines } = draft
  // Has no entry for a routine in which the label does not apply, and then no rows come out.
  const entries = activeRoutines[ID]
  const conditions = settingGroupType === 'rooms' ? ROOM_CONDITIONS : (['commonArea'] as const)
  return conditions.flatMap((condition) => {
    if (!entries) return []
    const isForAssets = settingGroupType === 'assets'
    // Assets have no condition to name, so the routine's own name stands in its place.
    const text = isForAssets ? tKey(name, 'housekeeping') : translateSettingConditionToText(condition, scope)
    return [{ condition, entry: entries[condition], text }]
  })
}

function routineInWords(draft: LabelDraft, routine: RoutineRecord, scope: LabelScope): FormWords {
  return conditionRows(draft, routine, scope).flatMap(({ entry: { credits, checklistID }, text }) => {
    // The set drops a repeated text. For assets the condition's text is the routine's name, so a
    // routine "Check" reads "Check" and not "Check, Check".
    const place = [...new Set([tKey(routine.name, 'housekeeping'), text])].join(', ')
    return [
      [`${getCreditsWording(scope, true)}, ${place}`, credits],
      [t('Checklist', 'checklist'), checklistID ? place : '', checklistID],
    ] as const
  })
}

const windowText = (window?: TimeWindow) =>
  window && `${etaToString(window.start)} – ${etaToString(window.end)}`

const intervalInWords = ({ cleaningStep, skipCleaningStep }: IntervalDraft): FormWords => [
  [t('Interval', 'housekeeping'), repeatText(cleaningStep, 'stayDays', cleanEvery())],
  [t('Skip the first days', 'housekeeping'), repeatText(skipCleaningStep, 'daysAfterArrival', skipFirst())],
]

export const labelInWords =
  (scope: LabelScope, routines: readonly RoutineRecord[]) =>
  (draft: LabelDraft): FormWords => [
    [t('Name', 'housekeeping'), draft.name],
    [t('Color', 'housekeeping'), draft.color],
    [t('Priority', 'housekeeping'), chosenLabel(priorityChoices(), draft.priority)],
    [getCreditsWording(scope, true), draft.defaultCredits],
    [t('Applies to', 'housekeeping'), chosenLabel(roomKindChoices(), draft.settingGroupType ?? 'all')],
    ...routines.flatMap((routine) => routineInWords(draft, routine, scope)),
    ...(draft.interval ? intervalInWords(draft.interval) : []),
    [t('Time without cleaning', 'housekeeping'), draft.refreshAfter && daysText(draft.refreshAfter)],
    [t('Periodic task', 'housekeeping'), draft.repeat && repeatTextOf(draft.repeat)],
    [t('Set the next date', 'housekeeping'), getDateText(draft.repeat?.repeatNextDate)],
    [t('By time of arrival (ETA)', 'housekeeping'), windowText(draft.eta)],
    [t('By time of departure (ETD)', 'housekeeping'), windowText(draft.etd)],
    [t('By minutes between departure and arrival', 'housekeeping'), draft.criticalTimeDiff],
    ...[draft.activation, draft.deactivation].map(
      ({ buttonText }) => [t('Button text', 'housekeeping'), buttonText] as const,
    ),
  ]
