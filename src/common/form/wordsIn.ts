import { titleIdOf } from '@/ui/dialogs/stack/dialogTitle'
import type { OpenDialog } from '@/ui/dialogs/dialogs'

const TEXT_FIELDS =
  'input:is(:not([type]), [type=text], [type=email], [type=tel], [type=url]), textarea, [contenteditable=true]'

/** What is written in the fields of a dialog, or of the screen itself. Never a password, also while that is shown. */
export function wordsIn(dialog: OpenDialog | undefined): string {
  const place = dialog
    ? document.getElementById(titleIdOf(dialog))?.closest('dialog')
    : document.getElementById('container')
  return [...(place?.querySelectorAll<HTMLElement>(TEXT_FIELDS) ?? [])]
    .filter((field) => !field.getAttribute('autocomplete')?.includes('password'))
    .map((field) => ('value' in field ? String(field.value) : field.innerText).trim())
    .filter(Boolean)
    .join('\n')
}
