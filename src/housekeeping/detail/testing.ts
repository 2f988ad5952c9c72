import type { WireWorkGroup } from '../works/workWire'

/** For unit tests: an open cleaning as the server sends it. */
export function wireWork(fields: Partial<WireWorkGroup> = {}): WireWorkGroup {
  return {
    ID: '1',
    zubID: '5',
    userID: '7',
    routineType: 'housekeeping',
    workStatus: 'open',
    date: '05.03.2024',
    workUnit: { ID: '30', type: 'location', objID: '204' },
    ...fields,
  }
}
