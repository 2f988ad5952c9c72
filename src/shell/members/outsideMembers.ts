import { restrictionsIn } from '@/core/members/role/restrictions'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { escapehtml } from '@/lib/text'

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

/** The areas that the member is kept from in the current zub. */
export function lockedAreasText(userID: number): string {
  const states = zubGlobals.zub && zubs.getUser(userID, zubGlobals.zub.ID)?.states
  const areas = restrictionsIn(states).map(({ text }) => text)
  return areas.length ? `${t('Locked tools/areas', 'user')}: ${areas.join(', ')}` : ''
}

/** The label for places that are built as markup, such as mentions. Views use `ExternalUserLabel`. */
export function getExternalUserLabelHtml(userID: number): string {
  if (!isExternal(userID)) return ''
  const icon = '<i class="font-icon font-icon-external-user"></i>'
  const word = escapehtml(t('External', 'user'))
  return `<span class="external-user-label" title="${escapehtml(lockedAreasText(userID))}">${icon} ${word}</span>`
}
