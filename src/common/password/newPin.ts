/*
 * Accepts a new PIN if both entries match, hold digits alone and are long enough.
 */
import { SHORTEST_PIN } from '@/core/pin/pinConfig'

export interface NewPin {
  new1: string
  new2: string
}

export function isAcceptablePin({ new1, new2 }: NewPin): boolean {
  return new1 === new2 && /^\d+$/.test(new1) && new1.length >= SHORTEST_PIN
}
