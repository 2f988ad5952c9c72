import { today } from '@/common/housekeeping/day'

let day = today()
/** If it is the day itself, the member chose "today". */
let chosenOn = day
let zubID: number | undefined

/**
 * The day and zub of the housekeeping or maintenance screen that was open last, for the next one whose address names none.
 * Nothing else goes by them.
 */
export const selection = {
  /** Not a "today" that has passed. */
  get day(): number {
    return day === chosenOn ? today() : day
  },
  get zubID(): number | undefined {
    return zubID
  },
  remember(chosen: { day: number; zubID: number }): void {
    zubID = chosen.zubID
    if (chosen.day === day) return
    day = chosen.day
    chosenOn = today()
  },
}
