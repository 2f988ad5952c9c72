/*
 * Pins down how address parameters pick an area, and what is sent when a cluster is saved.
 */
import { expect, it } from 'vitest'
import { findArea, type AnalyticsArea } from './areas'
import { clusterPayload } from './clusterForm'

const area = (kind: AnalyticsArea['kind'], key: string): AnalyticsArea => ({
  kind,
  key,
  name: kind,
  label: kind,
  zubIDs: [],
})
/**
 * Cluster and zub share the key 5. Unmarked, the last match wins, which is the zub; with the view
 * "area" a zub is not offered, so the first entry is taken instead.
 */
const areas = [area('all', ''), area('cluster', '5'), area('zub', '5')]

it.each([
  [{}, 'all'],
  [{ area: '5' }, 'zub'],
  [{ area: '5', areaKind: 'cluster' }, 'cluster'],
  [{ area: '77' }, 'all'],
  [{ area: '5', view: 'area' }, 'all'],
  [{ area: '5', view: 'area', areaKind: 'cluster' }, 'cluster'],
])('finds what the address %j names', (filters, kind) => {
  expect(findArea(areas, filters, 'area')?.kind).toBe(kind)
})

it('saves who is in the cluster, with the ticked tools', () => {
  const ticks = { 'user 12': ['housekeeping'], 'group 5': [] }
  expect(clusterPayload({ ID: 3, name: ' Coast ', zubs: [2], ticks })).toEqual({
    areaID: 3,
    name: 'Coast',
    zubs: [2],
    users: { 12: ['housekeeping'] },
    groups: { 5: [] },
  })
  // With neither an ID nor ticks, `users` and `groups` are left out altogether.
  expect(clusterPayload({ name: 'New', zubs: [], ticks: {} })).toEqual({ name: 'New', zubs: [] })
})
