/*
 * Spreads a pasted table over the existing cells, starting at the one that holds the selection's
 * anchor. The markup must be a single table, or nothing is changed and the caller inserts it in
 * the ordinary way. Rows are filled downwards, and new ones are added when the table ends too
 * early.
 */
import { htmlOf, replaceContent } from '@/ui/markup/editable'
import { sanitizeToFragment } from '@/ui/markup/sanitize'
import { elementAt } from '../useCaret'

/** The blue with which a spreadsheet marks the copied cells. */
const SELECTION_COLOR = 'background-color: rgb(51, 153, 255) !important;'

function soleTableOf(html: string): HTMLTableElement | undefined {
  const content = sanitizeToFragment(html)
  // Blank text around the table is ignored, but any other text or element beside it rules the
  // markup out.
  const [table, ...others] = [...content.childNodes].filter(
    (node) => node instanceof Element || node.textContent?.trim(),
  )
  return table instanceof HTMLTableElement && !others.length ? table : undefined
}

function appendBlankRowAfter(last: HTMLTableRowElement): HTMLTableRowElement {
  // A deep copy keeps the attributes and the number of cells. Their content gives way to a
  // no-break space.
  const row = document.importNode(last, true)
  for (const cell of row.cells) cell.replaceChildren('\u00A0')
  last.after(row)
  return row
}

function fillCell(target: HTMLTableCellElement, pasted: HTMLTableCellElement): void {
  const style = pasted.getAttribute('style')
  if (style !== null) target.setAttribute('style', style.replace(SELECTION_COLOR, ''))
  const color = pasted.getAttribute('bgcolor')
  // Set after the style attribute, which would otherwise overwrite it.
  if (color) target.style.backgroundColor = color
  replaceContent(target, htmlOf(pasted))
}

/** Puts a pasted table into the cells of the table under the caret. False when there are not two such tables. */
export function excelPaste(html: string): boolean {
  const start = elementAt(getSelection()?.anchorNode ?? undefined)?.closest('[contenteditable] :is(td, th)')
  const table = start && soleTableOf(html)
  if (!table || !(start instanceof HTMLTableCellElement)) return false

  const rows = [...(start.closest('table')?.rows ?? [])]
  const targets = rows.slice(rows.findIndex((row) => row === start.parentElement))
  let row: HTMLTableRowElement | undefined
  for (const pastedRow of table.rows) {
    row = targets.shift() ?? (row && appendBlankRowAfter(row))
    for (const pasted of pastedRow.cells) {
      // Columns are not added: from column 1 of 3, a pasted row of three fills columns 1 and 2,
      // and its third cell is dropped.
      const target = row?.cells[start.cellIndex + pasted.cellIndex]
      if (target) fillCell(target, pasted)
    }
  }
  return true
}
