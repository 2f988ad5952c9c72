/*
 * Sorts a table by moving its rows within their own body. A tap reads the cell's `data-sorted`,
 * clears that of the whole first row, sets the new order and only then sorts every body.
 */
import { compareNaturally } from '@/lib/collections/compareNaturally'
import { allowKeyboard } from './pressable'

function compareCells(first: string, second: string): number {
  // “1,5” counts as 1.5. An empty cell gives NaN and is compared as text, since `Number('')` would
  // be 0.
  const [a = NaN, b = NaN] = [first, second].map((text) => (text ? Number(text.replace(',', '.')) : NaN))
  return Number.isNaN(a - b) ? compareNaturally(first, second) : a - b
}

function sortRows(section: HTMLTableSectionElement, column: number, direction: 1 | -1): void {
  const isFixed = (row: Element) => row.classList.contains('no-sort')
  const textOf = (row: HTMLTableRowElement) => row.cells[column]?.textContent.trim() ?? ''
  const rows = [...section.rows]
  const sorted = rows
    .filter((row) => !isFixed(row))
    .sort((a, b) => direction * compareCells(textOf(a), textOf(b)))
  // Appending moves the rows. Fixed ones keep their place: b, fixed, a becomes a, fixed, b.
  section.append(...rows.map((row) => (isFixed(row) ? row : (sorted.shift() ?? row))))
}

/** A tap on a cell of the first row sorts by its column, and a second tap turns the order round. */
export function makeSortable(table: HTMLTableElement): void {
  const header = table.rows[0]
  if (!header || table.className.includes('no-sort')) return
  // Without a `thead`, this row may lie in a body and would be sorted along.
  if (!table.tHead) header.classList.add('no-sort')

  for (const cell of header.cells) {
    allowKeyboard(cell)
    cell.addEventListener('click', () => {
      const order = cell.dataset.sorted === 'ascending' ? 'descending' : 'ascending'
      for (const other of header.cells) {
        delete other.dataset.sorted
        other.removeAttribute('aria-sort')
      }
      cell.dataset.sorted = order
      if (cell.localName === 'th') cell.setAttribute('aria-sort', order)
      for (const section of table.tBodies) sortRows(section, cell.cellIndex, order === 'ascending' ? 1 : -1)
      // Moving the cell's own row can take the focus from it.
      cell.focus({ preventScroll: true })
    })
  }
}
