/*
 * Turns the server's answer into the ordered list of wizard steps and finds the place in that list
 * where an interrupted member goes on. The flag maps are keyed by zub ID as text, so IDs are
 * converted to numbers before they are compared or looked up. The order set here matters to the
 * controller, which walks the list by index and expects the password step at its end.
 */
import { isSame } from '@/lib/collections/keepSame'
import { toFlag, toNumber, type WireFlag } from '@/lib/wire'
import type { FollowUpZub, ImportantSettings } from '../followUpApi'

export type Step =
  | { kind: 'welcome' | 'pa' | 'gender' | 'picture' | 'newPin' | 'emailSettings' | 'newPwd' }
  | { kind: 'abb'; zubID: number }

/** The IDs of the zubs whose flag is set, ascending. */
export function flaggedZubIDs(flags: Record<string, WireFlag> = {}): number[] {
  // Nothing is sorted here: JavaScript itself lists integer-like keys in ascending order, so keys
  // written as 9, 3 come out as 3, 9.
  return Object.keys(flags)
    .filter((ID) => toFlag(flags[ID]))
    .map(toNumber)
}

export function homeZubOf({ zubList, homeZubId }: ImportantSettings): FollowUpZub | undefined {
  return zubList?.[toNumber(homeZubId)]
}

/** Empty when the server wants nothing. */
export function buildSteps(settings: ImportantSettings): Step[] {
  const when = (isDue: boolean, step: Step) => (isDue ? [step] : [])
  const isHome = (zubID: number) => Number(zubID === toNumber(settings.homeZubId))
  // The sort is stable and only tells home from the rest: 3, 7, 9 with home zub 7 become 7, 3, 9.
  const terms = flaggedZubIDs(settings.acceptAbb).sort((a, b) => isHome(b) - isHome(a))

  const steps = [
    ...when(toFlag(settings.newUser), { kind: 'welcome' }),
    ...terms.map((zubID): Step => ({ kind: 'abb', zubID })),
    ...when(Object.keys(settings.acceptPA ?? {}).length > 0, { kind: 'pa' }),
    ...when(settings.gender === 'unknown', { kind: 'gender' }),
    ...when(!toFlag(settings.hasImage), { kind: 'picture' }),
    ...when(toFlag(settings.requireNewPin), { kind: 'newPin' }),
  ]
  const isEmailLocked = toFlag(homeZubOf(settings)?.userProfileRestrictions?.lockedProfileFields?.email)
  // The email step only accompanies other steps. A due password is not among those counted, so
  // `needNewPWD` alone gives just `newPwd`.
  return [
    ...steps,
    ...when(steps.length > 0 && !isEmailLocked, { kind: 'emailSettings' }),
    ...when(toFlag(settings.needNewPWD), { kind: 'newPwd' }),
  ]
}

/** The step that was on show, or one before it that lacks its entry, as that of the PIN does. */
export function stepToGoOnWith(
  steps: readonly Step[],
  last: Step | undefined,
  isLacking: (step: Step) => unknown,
): number {
  // A step that is no longer in the list gives -1, which makes the search below stop at index 0.
  // With the last step at 3 and a lacking PIN at 1, the result is 1.
  const position = steps.findIndex((step) => isSame(step, last))
  return steps.findIndex((step, index) => index >= position || isLacking(step))
}

export function privacyZubNames({ acceptPA, zubList }: ImportantSettings): string {
  // A zub without a name is left out. The text is empty when no agreement applies, and the picture
  // upload then asks nothing.
  return flaggedZubIDs(acceptPA)
    .flatMap((ID) => zubList?.[ID]?.name ?? [])
    .join(', ')
}
