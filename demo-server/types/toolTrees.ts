/*
 * Seeds the complaint type trees, one for each of the two hotels, under the tree key
 * `complaintTypes`. Both come from the same function and differ in name, ID offset and the group
 * that receives complaints by default.
 */
import type { WireTypeFields } from '@/core/reference/typeNode'
import { GROUP, ZUB } from '../hotel/ids'
import { branch, node } from '../reference/tree'
import { RESORT_OFFSET } from '../reference/typeTrees'
import { defineState } from '../state'

/** The city hotel's nodes. The resort's counterpart has the ID plus `RESORT_OFFSET`. */
export const COMPLAINT_TYPE = {
  root: 9000,
  room: 9010,
  noise: 9011,
  cleanliness: 9012,
  service: 9020,
  waitingTime: 9021,
  billing: 9030,
} as const

/**
 * The offset is added to each ID passed on, so the two trees can share the constants: the city's
 * billing node is 9030, the resort's 9030 plus `RESORT_OFFSET`. Children given by name alone get
 * their IDs from `branch`.
 */
function complaintTypes(name: string, offset: number, management: number) {
  return node<WireTypeFields>(
    COMPLAINT_TYPE.root + offset,
    name,
    [
      branch(COMPLAINT_TYPE.room + offset, 'Room', ['Noise', 'Cleanliness', 'Temperature']),
      branch(COMPLAINT_TYPE.service + offset, 'Service', ['Waiting time', 'Friendliness', 'Food quality']),
      node<WireTypeFields>(COMPLAINT_TYPE.billing + offset, 'Billing', [], {
        priority: 'high',
        additionalFields: { compensation: 20 },
      }),
    ],
    { type: 'complaintTypes', isPublic: '1', defaultRecipients: { user: [], groups: [management] } },
  )
}

/** The task tools' trees by tree key. */
export const toolTreesOf = defineState(() => ({
  complaintTypes: new Map([
    [ZUB.city, complaintTypes('Hotel Lindenkai', 0, GROUP.management)],
    [ZUB.resort, complaintTypes('Silberbucht Resort', RESORT_OFFSET, GROUP.resortManagement)],
  ]),
}))
