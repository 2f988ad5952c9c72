/**
 * Sizes tags by where their count lies between the smallest, taken as 200 at most, and the
 * largest.
 */
export interface SizedTag {
  name: string
  /** The font size, from 75 to just under 190. */
  percent: number
}

export function tagSizes(counts: Record<string, number>): SizedTag[] {
  const smallest = Math.min(200, ...Object.values(counts))
  const largest = Math.max(0, ...Object.values(counts))
  // The added 1 keeps the divisor above zero when all counts are equal; each tag then gets 75.
  return Object.entries(counts).map(([name, count]) => ({
    name,
    percent: ((count - smallest) / (largest + 1 - smallest)) * 115 + 75,
  }))
}
