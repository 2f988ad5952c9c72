/*
 * Puts a count on the app's icon through the phone's plugin or the browser's Badging API, without
 * making the caller wait.
 */
import { hasPlugin, unawaited } from '../bridge'

interface BadgePort {
  /** The number on the app's icon; 0 clears it. */
  set(count: number): void
}

const phone: BadgePort = {
  set: (count) =>
    unawaited(
      import('@capawesome/capacitor-badge').then(({ Badge }) =>
        count > 0 ? Badge.set({ count }) : Badge.clear(),
      ),
    ),
}

const browser: BadgePort = {
  set(count) {
    // A count of 0 clears the badge here too, so it needs no separate case.
    if ('setAppBadge' in navigator) unawaited(navigator.setAppBadge(count))
  },
}

export const badge = hasPlugin('Badge') ? phone : browser
