/*
 * Opens links that lead out of the app and, where the current zub's settings ask for it, has the
 * member confirm first. `openOutsideLink` gathers the zub's rules and the member's remembered
 * addresses, `warningFor` turns them into a kind of warning, and `confirmLeaving` puts the
 * question. Only the kind "once" offers the checkbox, whose answer is posted to the member's
 * options.
 */
import { ajax } from '@/core/http/ajax'
import { isOwnAddress, parseAddress, resolveAddress } from '@/core/http/ownAddress'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubHosts } from '@/core/zubs/zubHosts'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { toFlag, toList, type WireFlag } from '@/lib/wire'
import { outside } from '@/platform/outside'
import { setting } from '@/platform/settings'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'

interface WarningRules {
  hasExternalLinkFeature?: WireFlag
  externalLinkClickPermission?: string
}

/** "once" lets the member turn the warning off for the address. */
export function warningFor(
  address: string,
  zub: WarningRules,
  allowed: readonly string[],
): 'always' | 'once' | null {
  const permission = zub.externalLinkClickPermission
  if (!toFlag(zub.hasExternalLinkFeature) || isOwnAddress(address, zubHosts())) return null
  // With the feature on, a missing permission counts as "always-alert", so an incomplete setting
  // still warns.
  if (!permission || permission === 'always-alert') return 'always'

  const origin = parseAddress(address)?.origin
  // The prefix test alone would let a remembered address on a longer host name, such as one ending
  // in ".com", cover the same name ending in ".co"; comparing origins rules that out.
  const isAllowed = allowed.some(
    (entry) => entry.startsWith(address) && parseAddress(entry)?.origin === origin,
  )
  // Any other permission value opens the link without a question, as does a remembered address
  // under "alert-once".
  return permission === 'alert-once' && !isAllowed ? 'once' : null
}

async function confirmLeaving(address: string, mayRemember: boolean): Promise<boolean> {
  const buttons: ConfirmButton[] = [
    { id: 'cancel', text: t('Cancel', 'linkedText') },
    {
      id: 'continue',
      text: t('Continue', 'linkedText'),
      variant: 'primary',
      linked: mayRemember ? 'checkbox' : undefined,
    },
  ]
  const choice = await unlessDismissed(
    confirmModal.open({
      headline: t('Warning!', 'linkedText'),
      text: t('You are leaving %domain. Do you want to continue?', 'linkedText', {
        '%domain': setting('VITE_WEB_DOMAIN'),
      }),
      checkbox: mayRemember
        ? t('Do not show again for %link', 'linkedText', { '%link': address })
        : undefined,
      buttons,
    }),
  )
  // A dismissed dialog leaves `choice` undefined, so nothing is remembered and the result is
  // false, as for "cancel".
  if (choice?.checkbox) remember(address)
  return choice?.id === 'continue'
}

/** The link does not wait for this. If it fails, the member is merely asked again next time. */
function remember(address: string): void {
  ajax('user/saveUserOption')
    .post({ key: 'externalLinkClickAllowedList', value: address, valueType: 'array' })
    .catch((error: unknown) => console.warn('The link could not be remembered', error))
}

/** Opens a link from a member's content outside the app, after the warning that the zub asks for. */
export async function openOutsideLink(address: string): Promise<void> {
  const zub = zubs.get()[zubGlobals.zub?.ID ?? 0] ?? {}
  const warning = warningFor(address, zub, toList(user.get().externalLinkClickAllowedList))
  if (warning && !(await confirmLeaving(address, warning === 'once'))) return
  outside.open(resolveAddress(address)?.href ?? '', 'webOrContact')
}
