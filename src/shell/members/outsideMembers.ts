import { zubTitle } from '@/core/zubs/wording'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { escapehtml } from '@/lib/text'

/** A part of the app that can be locked for an outside member. */
interface LockableArea {
  key: string
  text: string
}

function zubsIn(zubID: number | undefined) {
  return zubs.getArray().filter(({ ID }) => !zubID || ID === zubID)
}

/** In that zub, or in any. */
export function getIsExternal(userID: number, zubID?: number): boolean {
  return zubsIn(zubID).some(({ users }) => users[userID]?.isExternal)
}

/** In that zub, or in the current one. */
export function isExternal(userID: number, zubID = zubGlobals.zub?.ID): boolean {
  return zubID !== undefined && getIsExternal(userID, zubID)
}

function getPossibleExclusionCriteria(): LockableArea[] {
  if (!zubGlobals.zub) return []
  return [
    { key: 'noHandovers', text: zubTitle('handovers') },
    { key: 'noNews', text: t('News', 'header') },
    { key: 'noIdeas', text: t('Ideas', 'header') },
    { key: 'noHandbook', text: zubTitle('handbook') },
    { key: 'noTasks', text: t('Tasks', 'header') },
    { key: 'noCalendar', text: t('Calendar', 'header') },
    { key: 'noRepair', text: t('Repairs', 'header') },
    { key: 'noGuestRequest', text: t('Guest requests', 'header') },
    { key: 'noMarket', text: t('Market place', 'header') },
    { key: 'noMembers', text: t('Members', 'header') },
  ]
}

/** The areas locked for the member in the current zub. */
function getExcludedAreasForUser(userID: number): LockableArea[] {
  const states = zubGlobals.zub && zubs.getUser(userID, zubGlobals.zub.ID)?.states
  return getPossibleExclusionCriteria().filter(({ key }) => states?.includes(key))
}

export function lockedAreasText(userID: number): string {
  const areas = getExcludedAreasForUser(userID).map(({ text }) => text)
  return areas.length ? `${t('Locked tools/areas', 'user')}: ${areas.join(', ')}` : ''
}

/** The label for places that are built as markup, such as mentions. Views use `ExternalUserLabel`. */
export function getExternalUserLabelHtml(userID: number): string {
  if (!isExternal(userID)) return ''
  const icon = '<i class="font-icon font-icon-external-user"></i>'
  const word = escapehtml(t('External', 'user'))
  return `<span class="external-user-label" title="${escapehtml(lockedAreasText(userID))}">${icon} ${word}</span>`
}
