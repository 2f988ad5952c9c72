import { titleIdOf } from '@/ui/dialogs/stack/dialogTitle'
import type { OpenDialog } from '@/ui/dialogs/dialogs'

const TEXT_FIELDS =
  'input:is(:not([type]), [type=text], [type=email], [type=tel], [type=url]), textarea, [contenteditable=true]'

/** A number says nothing without what it counts, and 0 is mostly nobody's. */
function wordsOf(field: HTMLElement): string {
  const text = ('value' in field ? String(field.value) : field.innerText).trim()
  if (!/^[\d.,]+$/.test(text)) return text
  const label = field.ariaLabel ?? document.querySelector(`label[for="${field.id}"]`)?.textContent ?? ''
  return text === '0' ? '' : `${label.trim()} ${text}`
}

/** What is written in the fields of a dialog, or of the screen itself. Never a password, also while that is shown. */
export function wordsIn(dialog: OpenDialog | undefined): string {
  const place = dialog
    ? document.getElementById(titleIdOf(dialog))?.closest('dialog')
    : document.getElementById('container')
  return [...(place?.querySelectorAll<HTMLElement>(TEXT_FIELDS) ?? [])]
    .filter((field) => !field.getAttribute('autocomplete')?.includes('password'))
    .map(wordsOf)
    .filter(Boolean)
    .join('\n')
}
