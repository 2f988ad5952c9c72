/*
 * Reads the answer's `locations` into a forest whose nodes get no further fields, and joins the
 * tree look-ups to the reference. They fetch `reference.data.locations` at each call, so they
 * follow the answer it holds at that moment.
 */
import { defineReference, type ReferenceAnswer } from './reference'
import { readForest, treeOperations, type WireForest } from './tree'

export interface LocationsAnswer extends ReferenceAnswer {
  locations?: WireForest
}

const reference = defineReference({
  endpoint: 'roomLocation/get',
  cacheKey: 'locations',
  read: (answer: LocationsAnswer) => ({ locations: readForest(answer.locations, () => ({})) }),
})

/** Each zub's buildings, floors, rooms and areas. */
export const roomLocations = Object.assign(
  reference,
  treeOperations<unknown>(() => reference.data.locations),
)
