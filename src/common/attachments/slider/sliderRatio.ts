import { toNumber } from '@/lib/wire'
import type { AttachmentRecord } from '../attachmentRecord'

const TALLEST = 4 / 5
const WIDEST = 1.91

/** Width to height of a slider: as tall as its tallest picture, unless that would fill the screen. */
export function sliderRatio(records: readonly Pick<AttachmentRecord, 'meta'>[]): number {
  const ratios = records.map(({ meta }) => toNumber(meta?.width) / toNumber(meta?.height) || 1)
  return Math.min(Math.max(Math.min(...ratios), TALLEST), WIDEST)
}
