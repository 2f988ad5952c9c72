import { toFlag, toNumber } from '@/lib/wire'

const SMALLEST_STORED = 30
/** No module is dragged smaller than this. */
export const SMALLEST = 40

/** The height that a module's configuration gives it, in pixels. Without one it takes the room that it needs. */
export function storedHeight({ height, autoHeight }: Record<string, unknown>): number | undefined {
  const pixels = toNumber(height)
  return pixels && !toFlag(autoHeight) ? Math.max(SMALLEST_STORED, pixels) : undefined
}
