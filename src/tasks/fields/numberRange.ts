/*
 * Turns a number field's stored settings, which may use a decimal comma, into limits for its
 * input.
 */
import { decimalsOf, storedNumber } from '@/lib/decimal'
import { toFlag } from '@/lib/wire'
import type { FieldMeta } from './fieldRecord'

/**
 * A missing, zero or negative step becomes 1.
 */
export function numberRange(meta: FieldMeta) {
  const min = storedNumber(meta.min) ?? undefined
  const max = storedNumber(meta.max) ?? undefined
  const step = storedNumber(meta.step) ?? 0
  return {
    min,
    max,
    step: step > 0 ? step : 1,
    decimals: decimalsOf(meta.step),
    showSlider: min !== undefined && max !== undefined && !toFlag(meta.hideSlider),
  }
}
