import { currentMinute } from '@/lib/dates/currentTime'

const MINUTE_MS = 60_000

/** Whether it comes out later. By a clock that is some seconds behind, so does what has just come out. */
export const isPlanned = ({ createTime }: { createTime: number }): boolean =>
  createTime * 1000 > currentMinute().getTime() + MINUTE_MS
