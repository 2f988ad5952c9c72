import { t, tKey } from '@/i18n/lang'
import { edition } from '@/platform/build'
import { dialogs } from '@/platform/dialogs'

/** The phone's own alert, titled with the app's name by default. Resolves when it has been closed. */
export function alert(message: string, title?: string, buttonLabel?: string): Promise<void> {
  return dialogs.alert({
    message,
    title: title ?? tKey(edition.appType, 'mobileApp'),
    button: buttonLabel ?? t('OK', 'mobileApp'),
  })
}
