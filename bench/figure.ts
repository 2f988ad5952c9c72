import type { Rig } from './rig'

/** One row of the table. */
export interface Figure {
  label: string
  value: number
  /** The most that `value` may be. */
  limit: number
  unit: 'KiB' | 'x' | 'ms' | '%' | 'files'
  /** What the value was worked out from. */
  detail: string
}

export type Benchmark = (rig: Rig) => Promise<Figure[]>
