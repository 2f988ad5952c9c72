/*
 * Builds the option lists for two profile selects: the idle time before an automatic logout, and
 * the page that the app starts with. The first list is fixed, the second depends on the member's
 * modules and the tools of their zubs.
 */
import type { ModuleKey } from '@/core/session/memberZubs'
import { user } from '@/core/session/user'
import { zubTitle } from '@/core/zubs/wording'
import { zubs } from '@/core/zubs/zubs'
import { t, tn } from '@/i18n/lang'
import type { Choice } from '@/ui/fields/choice'

export function autoLogoutOptions(): Choice<string>[] {
  // Minutes from 60 on are shown in hours, so 120 becomes 2 hours. The values of that size below
  // are multiples of 60, which keeps the division whole.
  const label = (minutes: number) =>
    minutes < 60
      ? tn('1 minute', '%number minutes', minutes, 'tasks', { '%number': minutes })
      : tn('1 hour', '%number hours', minutes / 60, 'tasks', { '%number': minutes / 60 })
  return [
    { value: '-1', label: t('never', 'user') },
    ...[2, 5, 10, 15, 30, 60, 120, 180, 240, 300, 360, 420, 480].map((minutes) => ({
      value: String(minutes),
      label: label(minutes),
    })),
  ]
}

export function availableStartingPages(): Choice<string | null>[] {
  // Partial, because a module without a name here is dropped from the list further down instead of
  // being offered without a label.
  const names: Partial<Record<ModuleKey, string>> = {
    handovers: zubTitle('handovers'),
    news: t('News', 'header'),
    ideas: t('Ideas', 'header'),
    handbook: zubTitle('handbook'),
    tasks2: t('Tasks', 'header'),
    calendar2: t('Calendar', 'header'),
    repairTool: t('Repairs', 'header'),
    guestRequest: t('Guest requests', 'header'),
    housekeeping: zubTitle('housekeeping'),
  }
  return [
    { value: null, label: t('Default', 'user') },
    { value: 'home', label: t('Home', 'user') },
    { value: 'dashboard', label: t('Dashboard (Desktop only)', 'user') },
    ...user.getModules().flatMap((value) => (names[value] ? { value, label: names[value] } : [])),
    ...Object.values(zubs.getTmTools()).map(({ key, name }) => ({ value: key, label: name })),
  ]
}
