import { hasPlugin } from './bridge'

/** The old way, and the only one on a page that did not come by a safe line. */
function copyByCommand(text: string): void {
  const area = Object.assign(document.createElement('textarea'), { value: text, readOnly: true })
  area.style.cssText = 'position: fixed; inset-inline-start: -999px'
  // What lies below a dialog cannot be selected.
  const place = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body
  place.append(area)
  area.select()
  // eslint-disable-next-line @typescript-eslint/no-deprecated -- there is no other
  const isCopied = document.execCommand('copy')
  area.remove()
  if (!isCopied) throw new Error('The browser has refused to copy')
}

/** Rejects where the browser refuses. */
export async function copyStringToClipboard(text: string): Promise<void> {
  if (hasPlugin('Clipboard')) {
    const { Clipboard } = await import('@capacitor/clipboard')
    await Clipboard.write({ string: text })
  } else if (isSecureContext) await navigator.clipboard.writeText(text)
  else copyByCommand(text)
}
