/*
 * Turns two shapes of server answer, rows of works by status and one flat record of rooms, into
 * the same record of housekeeping counters. Both ways go through one helper that raises a status
 * total together with its share by occupancy, so the two can't drift apart. Pickup is folded into
 * dirty before anything is added, unless the caller wants them split.
 */
import {
  SERVERS_COUNTERS,
  type Occupancy,
  type StatusCounter,
  type StatusStatsRecord,
} from '@/housekeeping/statistic/statusStats'
import { toNumber, type WireNumber } from '@/lib/wire'

/** How many works of one status there are, by whether their rooms are occupied and whether anybody is assigned. */
export interface WireWorkCounts {
  workStatus?: string | null
  vacant?: WireNumber | null
  occupied?: WireNumber | null
  unassigned_vacant?: WireNumber | null
  unassigned_occupied?: WireNumber | null
}

const OCCUPANCIES: Occupancy[] = ['vacant', 'occupied']

/**
 * Adds to what is there, so several statuses may share a counter. An amount of 0 still creates
 * both keys.
 */
function add(stats: StatusStatsRecord, counter: StatusCounter, occupancy: Occupancy, amount: number): void {
  for (const key of [`statusCount_${counter}`, `${occupancy}_statusCount_${counter}`] as const) {
    stats[key] = (stats[key] ?? 0) + amount
  }
}

export function statsOfWorks(result: readonly WireWorkCounts[], splitDirtyPickup = false): StatusStatsRecord {
  const stats: StatusStatsRecord = { overallCount: 0 }
  for (const counts of result) {
    // A status that the map lacks gives no counter: its works then count only in the overall and
    // unassigned figures.
    const known = SERVERS_COUNTERS[counts.workStatus ?? '']
    const counter = known === 'pickup' && !splitDirtyPickup ? 'dirty' : known
    for (const occupancy of OCCUPANCIES) {
      const [assigned, unassigned] = [
        toNumber(counts[occupancy]),
        toNumber(counts[`unassigned_${occupancy}`]),
      ]
      // Only the plain counts enter the overall figure; the unassigned ones have their own
      // counter.
      stats.overallCount = (stats.overallCount ?? 0) + assigned
      if (counter) add(stats, counter, occupancy, assigned)
      add(stats, 'unassigned', occupancy, unassigned)
    }
  }
  return stats
}

/**
 * The server's word first, then the counter it feeds here.
 */
const ROOM_STATUSES = [
  ['dirty', 'dirty'],
  ['pickup', 'pickup'],
  ['clean', 'clean'],
  ['inspected', 'cleanInspected'],
] as const

/** The server's own counts of a zub's rooms. */
export function statsOfRooms(result: Record<string, unknown>, splitDirtyPickup = false): StatusStatsRecord {
  const stats: StatusStatsRecord = {
    overallCount: toNumber(result.overallCount),
    outOfService: toNumber(result.outOfService),
    outOfOrder: toNumber(result.outOfOrder),
  }
  for (const [status, own] of ROOM_STATUSES) {
    const counter = own === 'pickup' && !splitDirtyPickup ? 'dirty' : own
    for (const occupancy of OCCUPANCIES) {
      add(stats, counter, occupancy, toNumber(result[`${occupancy}_statusCount_${status}`]))
    }
  }
  return stats
}
