/*
 * Tracks which default text was last put into `body`, so that a later change of type can tell the
 * member's words from an untouched default. `fill` only serves an empty body; `change` may also
 * replace text, after asking if it was edited.
 */
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { htmlHasImage } from '@/ui/markup/htmlText'
import type { TaskFormRecord } from '../model/formRecord'

/**
 * Also drops a tag left open at the end: `Leak <b` gives `Leak`.
 */
const wordsOf = (markup: string) => markup.replace(/<[^>]*>?/g, '').trim()

/** Keeps the description in step with the type's default one, and never drops the member's words unasked. */
export function createDefaultText(form: Pick<TaskFormRecord, 'body'>) {
  let previousDefault = ''
  const isEmpty = () => !wordsOf(form.body) && !htmlHasImage(form.body)
  // Compares words and the presence of an image, so reformatting alone does not count as an edit.
  const isUntouched = () =>
    wordsOf(form.body) === wordsOf(previousDefault) &&
    htmlHasImage(form.body) === htmlHasImage(previousDefault)

  function put(text: string): void {
    // Both are set together; otherwise the next `change` would take this default for the member's
    // own text.
    form.body = previousDefault = text
  }

  function fill(text: string): void {
    if (isEmpty()) put(text)
  }

  /** For another type, whose default is `text`, or "" when it has none. */
  async function change(text: string): Promise<void> {
    if (isEmpty() || isUntouched()) put(text)
    else if (previousDefault && previousDefault !== text) {
      // Keeping the text leaves `previousDefault` as it was, so the next differing default asks
      // again.
      const overwrites = await askToConfirm({
        headline: t('Confirmation', 'tasks'),
        text: t(
          'You have made changes to the current text. By switching repair type these changes will be overwritten. Do you want to keep the current text or overwrite it with the new default text?',
          'tasks',
        ),
        cancel: t('Keep changes', 'tasks'),
        confirm: t('Overwrite', 'tasks'),
        danger: true,
      })
      if (overwrites) put(text)
    }
  }

  return { fill, change }
}
