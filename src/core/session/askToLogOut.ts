import { localStorageCache } from '@/core/store/localStorageCache'
import { t } from '@/i18n/lang'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { unsavedForms } from '@/ui/fields/openForms'
import { setLoggedOut } from './logout'
import { userCore } from './userCore'

/** Where the phone keeps what has not reached the server. */
export const unsentPlaces = ['messageQueue', 'checklistAnswers', 'keptForms'] as const

async function hasUnsent(): Promise<boolean> {
  const store = localStorageCache(String(userCore.get().ID))
  const left = await Promise.all(
    unsentPlaces.map((place) => store.getItem<{ kind?: string; fate?: string }[] | string>(place)),
  )
  // What was only typed in a thread may wait there for ever.
  const isUnsent = (list: (typeof left)[number]) =>
    typeof list === 'string' ? list !== '[]' : list?.some(({ kind, fate }) => kind !== 'thread' || fate)
  return unsavedForms().length > 0 || left.some(isUnsent)
}

/**
 * For a member who wants to log out: asks first if something has not reached the server. The question names nothing, since it
 * may stand above a lock.
 */
export async function askToLogOut(...way: Parameters<typeof setLoggedOut>): Promise<boolean> {
  if (await hasUnsent()) {
    const question = confirmModal.open({
      headline: t('Logout', 'mobileApp'),
      text: t('This has not been saved. What you have entered is still here.', 'mobileApp'),
      buttons: [
        { id: 'cancel', text: t('Wait', 'attachments') },
        { id: 'logout', text: t('Logout', 'mobileApp'), variant: 'danger' },
      ],
      rank: 'session',
    })
    if ((await unlessDismissed(question))?.id !== 'logout') return false
  }
  return setLoggedOut(...way)
}
