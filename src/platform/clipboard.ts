import { hasPlugin } from './bridge'

/** Rejects where the browser refuses, as it does on a page that is not served securely. */
export async function copyStringToClipboard(text: string): Promise<void> {
  if (hasPlugin('Clipboard')) {
    const { Clipboard } = await import('@capacitor/clipboard')
    await Clipboard.write({ string: text })
  } else {
    await navigator.clipboard.writeText(text)
  }
}
