import { watch } from 'vue'
import { zubs } from './zubs'

/** Calls back when the member has come into a zub, or left one, while the app is open. */
export function whenZubsChange(then: () => unknown): void {
  const memberships = () =>
    zubs
      .getArray()
      .map(({ ID }) => ID)
      .join()
  watch(memberships, (_, before) => before && void then())
}
