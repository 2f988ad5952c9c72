export interface ChartRow {
  label: string
  value: number
}

/** One of several totals, each of which includes all that follow it: all, done, done perfectly. */
export interface TotalRow extends ChartRow {
  /** A row without a colour is not drawn. */
  color?: string
}

/** A total as a slice of the ring: `value` is what it adds to the totals inside it. */
export interface TotalSlice extends Required<TotalRow> {
  total: number
}

/** From the innermost total outwards. */
export const slicesOf = (rows: readonly TotalRow[]): TotalSlice[] =>
  rows
    .flatMap(({ label, value, color }, index) =>
      value && label && color
        ? { label, color, total: value, value: value - (rows[index + 1]?.value ?? 0) }
        : [],
    )
    .reverse()
