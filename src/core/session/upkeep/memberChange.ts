import type { UserRecord } from '@/core/members/records'
import { webStorage } from '@/core/store/webStorage'
import { t } from '@/i18n/lang'
import { escapehtml } from '@/lib/text'
import { isRecord, toNumber } from '@/lib/wire'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { getSettings, heldSession, letSessionGo, SESSION_KEY } from '../auth'
import { askToLogInAgain } from '../detours/loginDetour'
import { userCore } from '../userCore'

const MESSAGE_KEY = 'message'

/** Tells the other open pages of this origin, through a storage event. False when the storage refuses. */
export function message_broadcast(message: { command: 'login'; user: UserRecord }): boolean {
  try {
    webStorage.setItem(MESSAGE_KEY, JSON.stringify(message))
    webStorage.removeItem(MESSAGE_KEY)
    return true
  } catch {
    return false
  }
}

function memberOfLoginMessage(text: string): { ID: number; name: string } | undefined {
  try {
    const message: unknown = JSON.parse(text)
    if (!isRecord(message) || message.command !== 'login' || !isRecord(message.user)) return undefined
    return { ID: toNumber(message.user.ID), name: String(message.user.name) }
  } catch {
    return undefined
  }
}

async function blockAndReload(newName: string, oldName: string): Promise<void> {
  letSessionGo()
  const bold = (name: string) => `<b>${escapehtml(name)}</b>`
  const text = t(
    '%user1 logged in while this page from %user2 was still opened. We disabled this page, because it is not possible to have two different users in the same browser.',
    'user',
    { '%user1': bold(newName), '%user2': bold(oldName) },
  )
  const buttons: ConfirmButton[] = [{ id: 'ok', text: t('Ok', 'user'), variant: 'primary' }]
  await unlessDismissed(
    confirmModal.openInApp({
      headline: t('User change', 'user'),
      html: true,
      text,
      buttons,
      outlivesScreen: true,
      rank: 'end',
    }),
  )
  // Without a member no form asks to stay, which would leave it in the hands of the new one.
  userCore.clear()
  location.reload()
}

/** Without a network, no request tells this page that the member has logged out in another one. */
async function followLogout(): Promise<void> {
  if (!userCore.isLoggedIn() || !heldSession() || (await getSettings())?.sessionID) return
  await askToLogInAgain()
}

/** All pages of a browser share one stored session, so they cannot belong to different members. */
export function guardAgainstMemberChange(): void {
  window.addEventListener('storage', ({ key, newValue }) => {
    if (key === SESSION_KEY) followLogout().catch(() => undefined)
    const newcomer = key === MESSAGE_KEY && newValue ? memberOfLoginMessage(newValue) : undefined
    const member = heldSession()?.member
    if (newcomer?.ID && member && newcomer.ID !== member.ID) void blockAndReload(newcomer.name, member.name)
  })
}
