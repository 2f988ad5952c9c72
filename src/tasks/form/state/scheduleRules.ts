/*
 * Writes timing and escalation fields straight into the `form` it is given, and keeps no state of
 * its own beyond a computed list of escalation types. Deadline and repetition both go through
 * `setSchedule`, which also clears `proposedBy`.
 */
import { computed } from 'vue'
import { newEscalation } from '@/common/escalation/escalationSetting'
import { copyEscalations, escalationTypesOf } from '../model/escalations'
import type { TaskFormRecord } from '../model/formRecord'
import { defaultConstraints, repetitionOf, type RepeatChoice, type Schedule } from '../model/schedule'

/** Keeps deadline, repetition and completion window in step. */
export function createScheduleRules(form: TaskFormRecord) {
  const escalationTypes = computed(() => escalationTypesOf(form))

  /** The form proposes no deadline any more, also where the member has set the very one that it did. */
  function setSchedule(fields: Partial<Schedule>): void {
    // Stands last, so it wins over a `proposedBy` in `fields`.
    Object.assign(form, fields, { proposedBy: undefined })
  }

  return {
    escalationTypes,

    setHasDeadline: (isOn: boolean): void => {
      form.deadlineOption = isOn ? 'select' : 'none'
    },

    setSchedule,

    setDeadline: (deadline: number | null): void => setSchedule({ deadline }),

    setUseRepeats: (isOn: boolean): void => {
      // Only the step from exactly `false` to on sets this; switching off leaves it alone.
      if (isOn && form.useRepeats === false) form.includeInAnalytics = true
      form.useRepeats = isOn
    },

    setRepeatChoice: (choice: RepeatChoice): void => {
      // Reads the form before `setSchedule` changes the repetition.
      Object.assign(form, defaultConstraints(choice, form))
      setSchedule(repetitionOf(choice))
    },

    addEscalationSetting: (): void => {
      form.escalationSettings.push(newEscalation(escalationTypes.value))
    },

    setKeepEscalations: (isOn: boolean): void => {
      form.notOverwriteEscalation = isOn
      // Without original settings this copies an empty list.
      if (isOn) form.escalationSettings = copyEscalations(form.originalEscalationSettings ?? [])
    },
  }
}
