import type { StatusCriteria } from './overviewFilter'

const names = new Map<string, string>()

/** Notes what a chart calls the statuses of the series that was tapped, so that the filter goes by that name too. */
export function noteSeriesName(label: string, criteria: StatusCriteria): void {
  for (const statuses of Object.values(criteria)) names.set(statuses.join(), label)
}

/** By the statuses as the address has them, joined by commas. */
export const seriesNameOf = (statuses: string): string | undefined => names.get(statuses)
