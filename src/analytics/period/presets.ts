/*
 * Turns the name of a preset into a period counted from today, and lists the presets on offer. A
 * preset added to the list also has to be understood by `periodOfPreset`, or choosing it gives an
 * empty period.
 */
import { t, tn } from '@/i18n/lang'
import { getToday, getTodayPlusDays } from '@/lib/dates/calendar'
import { toDate } from '@/lib/dates/stamps'
import type { WireNumber } from '@/lib/wire'
import type { Choice } from '@/ui/fields/choice'
import { dayText, type Period } from './period'

/**
 * Offsets from today in days, negative for the past. Both ends count, so `days(-1, -1)` is one
 * day.
 */
const days = (from: number, to = 0): Period => ({
  start: dayText(getTodayPlusDays(from)),
  end: dayText(getTodayPlusDays(to)),
})

function lastWeek(): Period {
  // On Wednesday 6 March 2024 `getDay()` is 3, so this goes back 9 days to Monday 26 February; six
  // days on is Sunday 3 March.
  const from = -(getToday().getDay() + 6)
  return days(from, from + 6)
}

function lastMonth(): Period {
  const today = getToday()
  // In January the month becomes -1, which Date takes as December of the year before.
  const start = new Date(today.getFullYear(), today.getMonth() - 1, 1)
  // Day 0 is the last day of the month before, so leap years need no care.
  return { start: dayText(start), end: dayText(new Date(today.getFullYear(), today.getMonth(), 0)) }
}

/** The period that a preset stands for today. "custom" and unknown words stand for none. */
export function periodOfPreset(preset: string, zub?: { createTime?: WireNumber }): Period {
  // The count stays a string here, so even "0" passes the check below.
  const count = /^lastDays_(\d+)$/.exec(preset)?.[1]
  if (count) return days(-Number(count))
  switch (preset) {
    case 'today':
      return days(0)
    case 'yesterday':
      return days(-1, -1)
    case 'lastWeek':
      return lastWeek()
    case 'lastMonth':
      return lastMonth()
    case 'last7Days':
      return days(-7)
    case 'last30Days':
      return days(-30)
    case 'overall': {
      const created = toDate(zub?.createTime)
      return { ...(created && { start: dayText(created) }), end: dayText(getToday()) }
    }
    default:
      return {}
  }
}

/** The presets that the statistic screens offer, with "custom" for two days of the member's own. */
export const presetChoices = (): Choice<string>[] => [
  { value: 'yesterday', label: t('Yesterday', 'statistic') },
  { value: 'last7Days', label: t('Last 7 days', 'statistic') },
  ...[30, 60, 90, 180].map((number) => ({
    value: `lastDays_${number}`,
    label: tn('Last day', 'Last %number days', number, 'tasks', { '%number': number }),
  })),
  { value: 'overall', label: t('Overall', 'statistic') },
  { value: 'custom', label: t('Custom', 'statistic') },
]
