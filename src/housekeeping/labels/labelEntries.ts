/*
 * Prepares the labels for the list in which they are shown, with their source, type, main setting
 * and the room types they apply to. labelEntriesOf leaves out labels with a role, sorts the rest
 * by status and finds the setting groups that refer to each of them. The texts for repeats and
 * room types come from the two helpers.
 */
import { isFromPms, type LabelOptions, type LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import type { RoutineRecord } from '@/common/housekeeping/setup/setupState'
import { t, tKey, tn } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { unitsOf, type RepeatOptions } from '@/shell/dateInputs/repeatRules'
import type { SettingGroupRecord } from '../resources/settingGroups'

/**
 * Adds stay days to the units on offer. repeatTextOf looks units up in the same options, so it can
 * word this one, too.
 */
export const REPEAT_OPTIONS: RepeatOptions = {
  name: 'restrict',
  addRepeatTypes: [
    {
      value: 'stayDays',
      text: (count) => tn('Day of a stayover', 'Days of a stayover', count, 'housekeeping'),
    },
  ],
}

export interface LabelEntry {
  label: LabelRecord
  displaySource: string
  displayType: string
  mainSetting: string
  /** Where the label applies, for each routine in which it does. */
  roomTypes: { routine: string; names: string }[]
}

export function repeatTextOf({
  repeatStep,
  repeatType,
}: Pick<LabelOptions, 'repeatStep' | 'repeatType'>): string {
  // A missing step or 0 reads as 1, which also selects the singular text. Step '3' with 'stayDays'
  // fills the plural text with 3 and "Days of a stayover", before translation. An unknown type
  // leaves the unit empty.
  const step = toNumber(repeatStep) || 1
  const unit = unitsOf(REPEAT_OPTIONS).find(({ value }) => value === repeatType)
  return tn('Repeat every %dayOrMonth', 'Repeat every %step %dayOrMonth', step, 'housekeeping', {
    '%step': String(step),
    '%dayOrMonth': unit?.text(step) ?? '',
  })
}

function roomTypesText(groups: SettingGroupRecord[]): string {
  // One group of type 'all' outweighs the named ones. An empty list gives an empty text, by which
  // labelEntriesOf drops the routine.
  const isEverywhere = groups.some(({ type }) => type === 'all')
  return isEverywhere ? t('All', 'housekeeping') : groups.map(({ name }) => name).join(', ')
}

/**
 * The status itself stands last in the list, so any other than the first two is found there: 'new'
 * gives 0, 'activated' 1 and 'deactivated' 2.
 */
const activationStatusSort = ({ activationStatus }: LabelRecord) =>
  ['new', 'activated', activationStatus].indexOf(activationStatus)

/** The labels without a role: new ones first, deactivated ones last. */
export function labelEntriesOf(
  labels: readonly LabelRecord[],
  routines: readonly RoutineRecord[],
  settingGroups: readonly SettingGroupRecord[],
): LabelEntry[] {
  // filter makes a new array, so sort does not reorder the caller's list. Labels of equal status
  // keep the order they came in.
  return labels
    .filter(({ role }) => !role)
    .sort((a, b) => activationStatusSort(a) - activationStatusSort(b))
    .map((label) => {
      // A group belongs to the label as soon as one of its work settings names the label's ID.
      // These groups are split by routine below.
      const groups = settingGroups.filter(({ workSettings }) =>
        workSettings.some(({ labelSettings }) => labelSettings?.some(({ labelID }) => labelID === label.ID)),
      )
      // The type alone decides: a stored step without a type does not make the label periodic
      // here.
      const isPeriodic = Boolean(label.options.repeatType)
      return {
        label,
        displaySource: isFromPms(label) ? t('PMS', 'housekeeping') : t('quivora', 'housekeeping'),
        displayType: isPeriodic ? t('Periodic task', 'housekeeping') : t('Non periodic task', 'housekeeping'),
        mainSetting: isPeriodic ? repeatTextOf(label.options) : t('Manual activation', 'housekeeping'),
        roomTypes: routines
          .map(({ ID, name }) => ({
            routine: tKey(name, 'housekeeping'),
            names: roomTypesText(groups.filter(({ routineID }) => routineID === ID)),
          }))
          .filter(({ names }) => names),
      }
    })
}
