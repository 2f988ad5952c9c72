import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { alert } from '@/shell/screen/alert'
import { intentHandler } from './intentHandler'

/** Takes in what other apps share, and asks the member what to do with files that no form is waiting for. */
export function startSharedFiles(): void {
  // Phones are passed on between shifts, and the next member must not get these files.
  rootBus.on('logoutComplete', () => intentHandler.clearIntent())
  intentHandler.init({
    onUnhandledIntent: () =>
      void intentHandler.ask(async () => (await import('./placeFile')).askWhereFilesGo()),
    onNoFilesIntent: () => void alert(t('You can only share files.', 'mobileApp')),
  })
}
