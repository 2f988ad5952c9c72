/*
 * Shows which two appointments of a series collide, in a dialog that can only be acknowledged. The
 * appointments are read from the unchecked data of a failed request, and each becomes a line with
 * its name and its time.
 */
import { getDateText, getDateTimeText, getTimeText } from '@/core/dates/dateTexts'
import { inDifferentTimezone, localZoneName } from '@/core/dates/homeTimezone'
import { lang, t } from '@/i18n/lang'
import { isRecord, toNumber } from '@/lib/wire'
import { readValue } from '@/shell/dateInputs/dateValue'
import { confirmModal, type ConfirmHandle } from '@/ui/dialogs/confirmModal'

const dayText = (date: Date) => `${lang.dayShort(date.getDay())} ${getDateText(date)}`

/** An appointment that ends as it starts lasts all day, and its times stand for a day in UTC. */
function rangeText(start: number, end: number): string {
  // The all-day flag must reach `readValue`, because such stamps are not moments of the local day.
  const isAllDay = start === end
  const [from, to] = [readValue(start, isAllDay), readValue(end, isAllDay)]
  if (!from || !to) return ''
  if (isAllDay) return `${dayText(from)}, ${t('all-day', 'calendar')}`
  // The end names its day only if that differs from the first: one day gives "day from - to", two
  // give "day from - day to".
  const endDay = dayText(from) === dayText(to) ? '' : `${dayText(to)} `
  const zone = inDifferentTimezone() ? ` ${localZoneName(from)}` : ''
  return `${dayText(from)} ${getTimeText(from)} - ${endDay}${getTimeText(to)}${zone}`
}

/** Tells the member that two occurrences of a series would fall on one date. */
export const tmCollideModal = {
  open({ data }: { data: unknown }, withTimes: boolean): ConfirmHandle {
    // Data of another shape yields no appointments, and the dialog then shows its general sentence
    // alone.
    const info = isRecord(data) && isRecord(data.errorInfo) ? data.errorInfo : {}
    const appointments = [info.appointment1, info.appointment2]
      .filter(isRecord)
      .map(({ name, start, end }) => {
        // With `withTimes` the start alone is shown, and the end is not read.
        const when = withTimes ? getDateTimeText(toNumber(start)) : rangeText(toNumber(start), toNumber(end))
        return { content: `${String(name)} (${when})`, style: { fontStyle: 'italic' } }
      })
    return confirmModal.open({
      headline: t('Colliding repeats', 'admin'),
      description: [
        {
          content: t('Two appointments of repeat are on the same date.', 'tasks'),
          style: { fontWeight: 'bold' },
        },
        ...appointments,
      ],
      buttons: [{ id: 'cancel', text: t('OK', 'tasks') }],
    })
  },
}
