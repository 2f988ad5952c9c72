/** By nearest rank: the least sample that `share` of all samples do not exceed. */
export function percentile(samples: readonly number[], share: number): number {
  const sample = samples.toSorted((a, b) => a - b)[Math.ceil(share * samples.length) - 1]
  if (sample === undefined) throw new Error('Nothing was measured')
  return sample
}

export const median = (samples: readonly number[]): number => percentile(samples, 0.5)

/** Takes `count` samples, one after the other. */
export async function repeat<Sample>(
  count: number,
  take: (round: number) => Promise<Sample>,
): Promise<Sample[]> {
  const samples: Sample[] = []
  for (let round = 0; round < count; round++) samples.push(await take(round))
  return samples
}
