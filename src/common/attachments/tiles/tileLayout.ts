import { toNumber } from '@/lib/wire'
import { isMedia, type AttachmentRecord } from '../attachmentRecord'

interface Tile {
  attachement: AttachmentRecord
  /** Width to height. */
  ratio: number
}

export interface TileRow {
  tiles: Tile[]
  /** How much of the width it takes, from 0 to 1. */
  share: number
}

/** A row may be this much higher than the target before it takes one more tile. */
const TOLERANCE = 1.25

/** The pictures, then the videos. Unlike the list, tiles hide only what has `hidden` 2. */
export function tiledRecords(records: readonly AttachmentRecord[]): AttachmentRecord[] {
  return records
    .filter((record) => isMedia(record) && String(record.hidden) !== '2')
    .sort((a, b) => Number(a.role === 'video') - Number(b.role === 'video'))
}

function toTile(attachement: AttachmentRecord): Tile {
  const { width, height } = attachement.meta ?? {}
  return { attachement, ratio: toNumber(height) ? toNumber(width) / toNumber(height) || 1 : 1 }
}

/** Breaks tiles into rows that fill the width at about the target height. */
export function layOutTiles(
  records: readonly AttachmentRecord[],
  width: number,
  targetRowHeight: number,
): TileRow[] {
  const tiles = records.map(toTile)
  const [only] = tiles
  if (only && tiles.length === 1) {
    // At full width a large portrait would fill the whole screen.
    const isLargePortrait = only.ratio < 1 && toNumber(only.attachement.meta?.width) > width
    return [{ tiles: [isLargePortrait ? { ...only, ratio: 1 } : only], share: 1 }]
  }

  const rows: TileRow[] = []
  let open: Tile[] = []
  const naturalWidth = () => open.reduce((sum, { ratio }) => sum + ratio * targetRowHeight, 0)
  for (const tile of tiles) {
    open.push(tile)
    if (naturalWidth() * TOLERANCE < width) continue
    rows.push({ tiles: open, share: 1 })
    open = []
  }
  return open.length ? [...rows, { tiles: open, share: naturalWidth() / width }] : rows
}
