/*
 * Turns figures into a padded table, one row each, with a verdict against the limit.
 */
import type { Figure } from './figure'

const DECIMALS: Record<Figure['unit'], number> = { KiB: 1, x: 2, ms: 0, '%': 2, files: 0 }
const HEADINGS = ['Figure', 'Measured', 'Limit', '', 'From']

function cellsOf({ label, value, limit, unit, detail }: Figure): string[] {
  // Judges the unrounded value, so 1.304 against a limit of 1.3 shows as 1.30 x and is still a
  // MISS.
  const verdict = value <= limit ? 'ok' : 'MISS'
  return [label, `${value.toFixed(DECIMALS[unit])} ${unit}`, `${limit} ${unit}`, verdict, detail]
}

/** Markdown that also lines up in a terminal. */
export function toTable(figures: readonly Figure[]): string {
  const rows = figures.map(cellsOf)
  // Each column is as wide as its longest cell, heading included.
  const widths = HEADINGS.map((_, column) =>
    Math.max(...[HEADINGS, ...rows].map((cells) => cells[column]?.length ?? 0)),
  )
  return [HEADINGS, widths.map((width) => '-'.repeat(width)), ...rows]
    .map((cells) => `| ${cells.map((cell, column) => cell.padEnd(widths[column] ?? 0)).join(' | ')} |`)
    .join('\n')
}
