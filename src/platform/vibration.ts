import { hasPlugin, unawaited } from './bridge'

interface VibrationPort {
  /** Milliseconds, or a pattern of on and off times. Does nothing on a device that cannot vibrate. */
  vibrate(pattern: number | number[]): void
}

const phone: VibrationPort = {
  vibrate(pattern) {
    const pulse = (duration: number) =>
      unawaited(import('@capacitor/haptics').then(({ Haptics }) => Haptics.vibrate({ duration })))

    let start = 0
    for (const [index, duration] of [pattern].flat().entries()) {
      if (index % 2 === 0) setTimeout(pulse, start, duration)
      start += duration
    }
  },
}

const browser: VibrationPort = {
  vibrate(pattern) {
    if ('vibrate' in navigator) navigator.vibrate(pattern)
  },
}

export const vibration = hasPlugin('Haptics') ? phone : browser
