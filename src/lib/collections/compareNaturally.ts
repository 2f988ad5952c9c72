import { lazy } from '../detached'

/** The first one costs a cheap phone some fifty milliseconds, and so is made only once something is sorted. */
const collator = lazy(() => new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' }))

/** "Room 9" comes before "Room 10", and capitals and accents count for nothing. */
export const compareNaturally = (a: string, b: string): number => collator().compare(a, b)
