import { toFlag, type WireNumber } from '@/lib/wire'
import type { FieldMeta } from './fieldRecord'

/** Administrators write limits with a decimal comma too. */
const decimal = (value?: WireNumber | null) => String(value ?? '').replace(',', '.')

export function numberRange(meta: FieldMeta) {
  const [min, max] = [decimal(meta.min), decimal(meta.max)]
  return {
    min,
    max,
    step: Number(decimal(meta.step)) > 0 ? decimal(meta.step) : '1',
    showSlider: min !== '' && max !== '' && !toFlag(meta.hideSlider),
  }
}
