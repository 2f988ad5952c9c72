import { handbookCategories } from '@/core/reference/handbookCategories'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { readEach, toNumber, type WireList, type WireNumber } from '@/lib/wire'

export interface Handbook {
  ID: number
  name: string
  rootID: number
}

export interface WireHandbook {
  ID: WireNumber
  name?: string | null
  handbookRoot?: { ID: WireNumber } | null
}

/** Those without a root have nothing to show. */
export function toHandbooks(wire: WireList<WireHandbook> | undefined): Handbook[] {
  return readEach(wire, ({ ID, name, handbookRoot = zubs.get()[toNumber(ID)]?.handbookRoot }) => ({
    ID: toNumber(ID),
    name: name ?? zubs.getName(toNumber(ID)),
    rootID: toNumber(handbookRoot?.ID ?? handbookCategories.get(ID)?.ID),
  })).filter(({ rootID }) => rootID)
}

/** Those of the member's zubs, the current one first. */
export const ownHandbooks = (): Handbook[] =>
  toHandbooks(user.getSortedZubs().filter(({ ID }) => user.hasProduct('handbook', ID)))

/** Those that every member may read, whatever their zubs. */
export const helpHandbooks = (): Handbook[] =>
  toHandbooks(zubs.getHelpZubs()).filter(({ ID }) => !zubs.get()[ID]?.products.includes('handbook'))
