import { t } from '@/i18n/lang'
import { copyStringToClipboard } from '@/platform/clipboard'
import { toast } from './toast'

/** Lets the member paste it elsewhere, and says whether that works. */
export async function copyText(
  text: string,
  done = t('Copied', 'mobileApp'),
  failed = t('Something went wrong. Please try again.', 'mobileApp'),
): Promise<void> {
  try {
    await copyStringToClipboard(text)
    toast.success(done)
  } catch {
    toast.error(failed)
  }
}
