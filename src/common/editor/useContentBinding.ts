import { computed, onMounted, watch, type Ref } from 'vue'
import { formatAsParagraph, htmlOf, insertMarkup, insertText, replaceContent } from '@/ui/markup/editable'
import { sanitizeToFragment } from '@/ui/markup/sanitize'
import type { TextAttachment } from '../richText/filters/signing'
import { htmlToLines, linesToHtml, toEditable, toStored } from './content'
import { excelPaste } from './paste/excelPaste'
import { elementAt, useCaret } from './useCaret'

function emptyParagraph(): HTMLElement {
  const line = document.createElement('p')
  line.append(document.createElement('br'))
  return line
}

interface Source {
  isPlain: () => boolean
  attachments: () => readonly TextAttachment[]
}

function isWritingElsewhere(area: HTMLElement): boolean {
  const focused = document.activeElement
  return focused !== area && Boolean(focused?.matches(':read-write'))
}

/** Keeps an editable element and a model in step. The model always holds the text as it is stored. */
export function useContentBinding(
  area: Readonly<Ref<HTMLElement | null>>,
  model: Ref<string | null>,
  source: Source,
) {
  const caret = useCaret(area)
  /** The model's value and the element's markup when the two last agreed. */
  let agreed = { text: '', html: '' }
  /** What was put into the element, until the member changes it. */
  let untouched: string | undefined

  const editable = computed(() =>
    source.isPlain() ? linesToHtml(model.value ?? '') : toEditable(model.value ?? '', source.attachments()),
  )

  /** Behind a table that ends the text there would be no place for the caret. */
  function keepLineBelowTable(): void {
    if (area.value?.lastChild instanceof HTMLTableElement) area.value.append(emptyParagraph())
  }

  function show(): void {
    if (!area.value) return
    if (editable.value) replaceContent(area.value, editable.value)
    // Starting in a paragraph makes the web view begin every further line with one.
    else area.value.replaceChildren(...(source.isPlain() ? [] : [emptyParagraph()]))
    keepLineBelowTable()
    agreed = { text: model.value ?? '', html: htmlOf(area.value) }
    untouched = editable.value
    caret.reset()
  }

  /** A text that was only looked at is not written back: the web view's spelling of it would count as a change. */
  function read(): void {
    keepLineBelowTable()
    const html = area.value && htmlOf(area.value)
    if (html === null || html === agreed.html) return
    caret.save()
    untouched = undefined
    const stored = toStored(html)
    agreed = { text: source.isPlain() ? htmlToLines(stored) : stored, html }
    model.value = agreed.text
  }

  /** Replaces the selection with exactly this markup, where the editing command would restyle it. */
  function placeHtml(html: string): void {
    const nodes = sanitizeToFragment(html)
    const last = nodes.lastChild
    const range = caret.range.value?.cloneRange()
    range?.deleteContents()
    if (range) range.insertNode(nodes)
    else area.value?.append(nodes)
    if (last) caret.moveBehind(last)
    read()
  }

  function insertHtml(html: string): void {
    if (!area.value) return
    if (!isWritingElsewhere(area.value)) caret.restore()
    const content = toEditable(html, source.attachments())
    // The editing commands reach only the focused element, which under a dialog is not this one either.
    if (document.activeElement !== area.value) placeHtml(content)
    else if (source.isPlain()) insertText(htmlToLines(html))
    else if (!excelPaste(content)) insertMarkup(content)
    read()
  }

  /** Lines are paragraphs, as in the texts from the desktop. Lists, headings and cells keep their own way. */
  function beforeNewLine(): void {
    caret.save()
    const block = elementAt(caret.range.value?.startContainer)?.closest(
      'li, p, div, h1, h2, h3, h4, h5, td, th',
    )
    if (block?.localName === 'div') formatAsParagraph()
  }

  onMounted(show)
  watch(model, (text) => (text ?? '') !== agreed.text && show())
  // The attachments of a stored text can arrive after it. Once the member is writing, the text is left alone.
  watch(
    () => source.attachments().length,
    () => untouched !== undefined && untouched !== editable.value && show(),
  )

  return { caret, read, insertHtml, placeHtml, beforeNewLine }
}
