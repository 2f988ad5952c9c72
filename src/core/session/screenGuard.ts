import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { escapehtml } from '@/lib/text'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'

/** The paths on which the member has chosen not to be told of errors again, until the app reloads. */
const ignoreErrorsOnPath = new Set<string>()

async function showFailure(
  { name, message, stack = '' }: Error,
  path: string,
  headline: string,
): Promise<void> {
  const sorry = t(
    'Sorry. There was an error loading the data. Please try again later or contact your customer support.',
    'mobileApp',
  )
  const details = `<p><b>${escapehtml(name)}</b></p><pre>${escapehtml(`${message}\n${stack}`)}</pre>`
  const buttons = [
    { id: 'cancel', text: t('Close', 'mobileApp') },
    { id: 'ignore', text: t('Ignore', 'user') },
  ]
  try {
    const text = `<p>${escapehtml(sorry)}</p>${details}`
    const dialog = confirmModal.openInApp({ headline, html: true, text, buttons })
    if ((await unlessDismissed(dialog))?.id === 'ignore') ignoreErrorsOnPath.add(path)
  } catch {
    window.alert(sorry + name)
  }
}

/** Tells of a screen's failed set-up in a dialog, which the member can silence for that path. */
export function showSetUpFailure(error: unknown, headline = t('Error on initScope!', 'mobileApp')): void {
  const { path } = router.currentRoute.value
  if (ignoreErrorsOnPath.has(path)) return
  void showFailure(error instanceof Error ? error : new Error(String(error)), path, headline)
}
