import type { DemoItem } from '../items/registry'
import { defineState } from '../state'
import type { Happening } from './notice'

export interface PastHappening extends Happening {
  actorID: number
  item: DemoItem
  time: number
  toldIDs: number[]
}

/** What the seed says was done before the start. The stream and the first notifications both tell of it. */
export const pastOf = defineState((): PastHappening[] => [])
