import { computed } from 'vue'
import { newEscalation } from '@/common/escalation/escalationSetting'
import { copyEscalations, escalationTypesOf } from '../model/escalations'
import type { TaskFormRecord } from '../model/formRecord'
import {
  defaultConstraints,
  followDeadline,
  repetitionOf,
  withDeadlineDay,
  type RepeatChoice,
} from '../model/schedule'

const weekdayOf = (stamp: number) => new Date(stamp * 1000).getDay()

/** Keeps deadline, repetition and completion window in step. */
export function createScheduleRules(form: TaskFormRecord) {
  const escalationTypes = computed(() => escalationTypesOf(form))

  return {
    escalationTypes,

    setHasDeadline: (isOn: boolean): void => {
      form.deadlineOption = isOn ? 'select' : 'none'
    },

    setDeadline: (deadline: number | null): void => {
      if (deadline === form.deadline) return
      const { deadline: before, repeatdays } = form
      Object.assign(form, deadline ? followDeadline(deadline) : { deadline })
      // Another time of the same weekday leaves the other ones as they were chosen.
      if (before && deadline && weekdayOf(before) === weekdayOf(deadline)) form.repeatdays = repeatdays
    },

    setUseRepeats: (isOn: boolean): void => {
      if (isOn && form.useRepeats === false) form.includeInAnalytics = true
      form.useRepeats = isOn
    },

    setRepeatChoice: (choice: RepeatChoice): void => {
      Object.assign(form, defaultConstraints(choice, form), repetitionOf(choice, form.repeatRate))
    },

    toggleWeekday: (index: number): void => {
      form.repeatdays = withDeadlineDay(form.repeatdays.with(index, !form.repeatdays[index]), form.deadline)
    },

    addEscalationSetting: (): void => {
      form.escalationSettings.push(newEscalation(escalationTypes.value))
    },

    setKeepEscalations: (isOn: boolean): void => {
      form.notOverwriteEscalation = isOn
      if (isOn) form.escalationSettings = copyEscalations(form.originalEscalationSettings ?? [])
    },
  }
}
