import type { Row } from './rows'

const ROWS_PER_BLOCK = 20

export interface RowBlock {
  key: string
  rows: readonly Row[]
}

function isSame(a: Row, b: Row): boolean {
  for (const field in a) {
    if (Reflect.get(a, field) !== Reflect.get(b, field)) return false
  }
  return true
}

/**
 * Cuts a conversation into blocks that stay the same objects while nothing in them changes, wherever rows are added. A new
 * message then costs the drawing of one block, however long the conversation is.
 */
export function createRowBlocks(): (rows: readonly Row[]) => readonly RowBlock[] {
  /** The rows that begin a block, so that older rows do not shift the blocks after them. */
  const starts = new Set<string>()
  let known = new Map<string, Row>()
  let blocks: readonly RowBlock[] = []

  /** Most rows are equal to those of the last time, which then go on being used. */
  function reuse(row: Row): Row {
    const before = known.get(row.key)
    return before && isSame(row, before) ? before : row
  }

  return (all) => {
    const cut: { key: string; rows: Row[] }[] = []
    for (const row of all.map(reuse)) {
      const last = cut.at(-1)
      if (last && last.rows.length < ROWS_PER_BLOCK && !starts.has(row.key)) last.rows.push(row)
      else {
        starts.add(row.key)
        cut.push({ key: row.key, rows: [row] })
      }
    }
    known = new Map(cut.flatMap(({ rows }) => rows.map((row) => [row.key, row] as const)))

    const before = new Map(blocks.map((block) => [block.key, block]))
    blocks = cut.map((block) => {
      const earlier = before.get(block.key)
      const isUnchanged =
        earlier?.rows.length === block.rows.length &&
        earlier.rows.every((row, index) => row === block.rows[index])
      return isUnchanged ? earlier : block
    })
    return blocks
  }
}
