import { t } from '@/i18n/lang'
import { dialogs } from '@/platform/dialogs'
import { appName } from './appName'

/** The phone's own alert, titled with the app's name by default. Resolves when it has been closed. */
export function alert(message: string, title?: string, buttonLabel?: string): Promise<void> {
  return dialogs.alert({
    message,
    title: title ?? appName(),
    button: buttonLabel ?? t('OK', 'mobileApp'),
  })
}
