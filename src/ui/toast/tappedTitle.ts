import { toast } from './toast'

/** What a tap has another use for. The texts of others may hold titles of their own. */
const TAKEN = 'a, button, input, select, textarea, label, summary, [role="button"], .prose'

let hide: (() => void) | undefined

/** No finger can rest on a tooltip, so a tap shows it, until the next one. */
export function showTappedTitle({ target }: MouseEvent): void {
  hide?.()
  hide = undefined
  if (!(target instanceof Element) || target.closest(TAKEN)) return
  const text = target.closest('[title]')?.getAttribute('title')
  if (text) hide = toast.show(text)
}
