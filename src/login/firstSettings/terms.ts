/*
 * Shows the general terms: as a download when the home zub is of the type `marketingCooperation`,
 * otherwise as a web page, in German for languages starting with "de" and in English for the rest,
 * including no language at all.
 */
import { download } from '@/core/files/download'
import { t } from '@/i18n/lang'
import { outside } from '@/platform/outside'
import { setting } from '@/platform/settings'
import { alert } from '@/shell/screen/alert'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import type { ImportantSettings } from '../followUpApi'
import { homeZubOf } from './steps'

export async function openTerms(settings: ImportantSettings): Promise<void> {
  if (homeZubOf(settings)?.type !== 'marketingCooperation') {
    outside.open(setting(settings.language?.startsWith('de') ? 'VITE_TERMS_PAGE_DE' : 'VITE_TERMS_PAGE_EN'))
    return
  }
  try {
    await download(setting('VITE_COOPERATION_TERMS'))
  } catch (failure) {
    // Dismissing the dialog is the member's own decision, so it raises no alert.
    if (!(failure instanceof DialogDismissed)) await alert(t('Sorry, the download failed', 'mobileApp'))
  }
}
