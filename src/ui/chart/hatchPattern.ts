/**
 * Paints one small square tile and repeats it as a fill, falling back to the plain colour when no
 * context or pattern can be had.
 */
const TILE = 8

/** A fill of light diagonal stripes over `color`. */
export function hatchPattern(color: string): CanvasPattern | string {
  const tile = Object.assign(document.createElement('canvas'), { width: TILE, height: TILE })
  const pen = tile.getContext('2d')
  if (!pen) return color

  pen.fillStyle = color
  pen.fillRect(0, 0, TILE, TILE)
  pen.fillStyle = 'rgb(255 255 255 / 55%)'
  pen.fillRect(0, 0, TILE, TILE / 3)
  const pattern = pen.createPattern(tile, 'repeat')
  // Turns the repeated grid, not the tile.
  pattern?.setTransform(new DOMMatrix().rotate(-45))
  return pattern ?? color
}
