/** In seconds, the unit of the server's times. */
export const HOUR = 3600
export const DAY = 24 * HOUR

export const DAY_MS = DAY * 1000
