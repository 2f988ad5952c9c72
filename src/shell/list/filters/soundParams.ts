import { zubs } from '@/core/zubs/zubs'
import { getDateFromText } from '@/lib/dates/stamps'
import { toNumber } from '@/lib/wire'
import { applyPatch, type Filters } from './filters'
import { isFromToday, PERIOD_KEYS, periodText, type PeriodForm } from './period'

/** Whom or what a filter names, as far as the member has it. */
const lookUps: Record<string, (ID: number) => unknown> = {
  zubID: (ID) => zubs.get()[ID],
  groupID: (ID) => zubs.getGroup(ID),
  userID: (ID) => zubs.getUser(ID),
  otherUserID: (ID) => zubs.getUser(ID),
}

const forms: Record<PeriodForm, RegExp> = { date: /^\d\d\.\d\d\.\d{4}$/, seconds: /^@\d+$/ }

/**
 * The parameters as the list's server can answer them. A link or saved filter may be older than the groups of today, or come
 * from a list that writes its period in the other form.
 */
export function soundParams(params: Filters, form: PeriodForm = 'date'): Filters {
  const patch: Record<string, string | undefined> = {}
  for (const [key, find] of Object.entries(lookUps)) {
    if (params[key] && zubs.size() && !find(toNumber(params[key]))) patch[key] = undefined
  }
  for (const key of PERIOD_KEYS) {
    const text = params[key]
    if (!text || isFromToday(text) || forms[form].test(text)) continue
    const day = getDateFromText(text)
    patch[key] = day ? periodText(day, form) : undefined
  }
  return applyPatch(params, patch)
}
