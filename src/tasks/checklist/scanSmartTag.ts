import { nativeBridge } from '@/core/host/nativeBridge'
import { smartTagCodeOf } from '@/core/nfc/tagCode'
import { t } from '@/i18n/lang'
import { fixStatusbar } from '@/platform/systemBars'
import { scanFailureText } from '@/shell/header/qr'
import { alert } from '@/shell/screen/alert'

/** How the phone vibrates after a scan that it cannot use. */
export const WRONG_SCAN = [100, 200, 100, 200, 100]

/**
 * Scans a smart tag's QR code and gives its code. Null when the member cancels, and after a failure or a code of another
 * kind, of which the member is told here.
 */
export async function scanSmartTag(): Promise<string | null> {
  try {
    const { text } = await nativeBridge.scanQR().finally(fixStatusbar)
    const code = smartTagCodeOf(text)
    if (text && !code) void alert(t('Tag not supported!', 'checklist'))
    return code === '' ? null : code
  } catch (error) {
    void alert(scanFailureText(error))
    return null
  }
}
