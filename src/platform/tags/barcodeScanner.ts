/*
 * Scans one code with the phone's camera and turns the plugin's outcomes into three: a scanned
 * code, `nothingScanned`, or a rejection. The camera sits behind `opensOnce`, and a platform
 * without the plugin reports itself as unavailable.
 */
import { absent, failureCode, hasPlugin } from '../bridge'
import { CameraRefusedError } from '../CameraRefusedError'
import { opensOnce } from '../opensOnce'

export interface ScannedCode {
  /** Such as "QR_CODE". */
  format: string
  /** Empty when the member cancelled. */
  text: string
}

export const nothingScanned: ScannedCode = { format: '', text: '' }

interface BarcodeScannerPort {
  isAvailable: boolean
  /** Rejects with a `CameraRefusedError` or the scanner's own failure. */
  scan(): Promise<ScannedCode>
}

const failures = { cancelled: 'OS-PLUG-BARC-0006', refused: 'OS-PLUG-BARC-0007' }

async function scanBarcode(): Promise<ScannedCode> {
  const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint: formats } =
    await import('@capacitor/barcode-scanner')
  try {
    const { ScanResult, format } = await CapacitorBarcodeScanner.scanBarcode({ hint: formats.ALL })
    // The enum is indexed by the answered format to get its name; a format it does not list
    // becomes an empty string, and the text is still returned.
    return { format: formats[format] ?? '', text: ScanResult }
  } catch (error) {
    if (failureCode(error) === failures.cancelled) return nothingScanned
    // A refusal gets its own error type so that callers can tell it from other failures, which
    // pass through unchanged.
    throw failureCode(error) === failures.refused ? new CameraRefusedError() : error
  }
}

/**
 * A second scan during the opening also gives `nothingScanned`, so callers see it as a cancel.
 */
const phone: BarcodeScannerPort = {
  isAvailable: true,
  scan: opensOnce(scanBarcode, nothingScanned),
}

const browser: BarcodeScannerPort = { isAvailable: false, scan: () => absent('code scanner') }

export const barcodeScanner = hasPlugin('CapacitorBarcodeScanner') ? phone : browser
