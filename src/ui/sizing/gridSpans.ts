export interface Grid {
  cols: number
  /** Between columns. */
  margin: number
  /** Added to each child's content. */
  padding: number
  minWidth: number
}

/** As many columns as were asked for, or as fit. */
export function columnCount(width: number, { cols, margin, minWidth }: Grid): number {
  return width / minWidth < cols ? Math.max(1, Math.floor(width / (minWidth + margin))) : cols
}

/**
 * The columns that each child spans: what its content needs. Where the next child does not fit, the narrowest
 * of the row (the later of equals) takes the rest, so that only the last row can end short.
 */
export function gridSpans(contentWidths: readonly number[], width: number, grid: Grid): number[] {
  const columns = columnCount(width, grid)
  const columnWidth = Math.max(1, width / columns - grid.margin)
  const cells = contentWidths.map((content) => {
    const need = Math.max(content + grid.padding, grid.minWidth, 1)
    return { span: Math.min(Math.ceil(need / columnWidth), columns) }
  })

  let row: typeof cells = []
  for (const cell of cells) {
    const free = row.reduce((rest, { span }) => rest - span, columns)
    if (cell.span > free) {
      row.reduce((narrowest, other) => (other.span <= narrowest.span ? other : narrowest)).span += free
      row = []
    }
    row.push(cell)
  }
  return cells.map(({ span }) => span)
}
