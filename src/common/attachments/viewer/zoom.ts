export interface Point {
  x: number
  y: number
}

interface Size {
  width: number
  height: number
}

/** How the picture is shown: its factor, and how far its centre lies from that of the container. */
export interface Zoom extends Point {
  factor: number
}

/** The container, and the picture's size in it at factor 1. */
export interface Stage {
  container: Size
  base: Size
}

export const NO_ZOOM: Zoom = { factor: 1, x: 0, y: 0 }

/** How much larger than the container the picture is. */
function overhang({ container, base }: Stage, factor: number): Point {
  return {
    x: Math.max(Math.floor(base.width * factor) - container.width, 0),
    y: Math.max(Math.floor(base.height * factor) - container.height, 0),
  }
}

const snapToEdge = (share: number) => (share < 0.1 ? 0 : share > 0.9 ? 1 : share)

/** Where a point of the container lies in the picture as it is shown, from 0 to 1. */
export function anchorAt({ container, base }: Stage, zoom: Zoom, point: Point): Point {
  return {
    x: snapToEdge(0.5 + (point.x - container.width / 2 - zoom.x) / (base.width * zoom.factor)),
    y: snapToEdge(0.5 + (point.y - container.height / 2 - zoom.y) / (base.height * zoom.factor)),
  }
}

export function zoomAround(stage: Stage, anchor: Point, factor: number): Zoom {
  const { x, y } = overhang(stage, factor)
  return { factor, x: x && x * (0.5 - anchor.x), y: y && y * (0.5 - anchor.y) }
}

/** Moves the picture, but never so far that a gap opens at an edge. */
export function panBy(stage: Stage, zoom: Zoom, offset: Point): Zoom {
  const room = overhang(stage, zoom.factor)
  const hold = (value: number, span: number) => span && Math.min(Math.max(value, -span / 2), span / 2)
  return { factor: zoom.factor, x: hold(zoom.x + offset.x, room.x), y: hold(zoom.y + offset.y, room.y) }
}
