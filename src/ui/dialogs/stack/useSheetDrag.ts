import { computed, ref } from 'vue'

const DISMISS_DISTANCE = 96

/** Lets a sheet follow a finger on its header, and calls `onDismiss` when it is let go far enough down. */
export function useSheetDrag(onDismiss: () => void) {
  const distance = ref(0)
  let startY = 0

  return {
    style: computed(() =>
      distance.value ? { translate: `0 ${distance.value}px`, transition: 'none' } : undefined,
    ),
    listeners: {
      touchstartPassive: (event: TouchEvent) => (startY = event.touches[0]?.clientY ?? 0),
      touchmovePassive: (event: TouchEvent) =>
        (distance.value = Math.max(0, (event.touches[0]?.clientY ?? 0) - startY)),
      touchcancel: () => (distance.value = 0),
      touchend() {
        if (distance.value > DISMISS_DISTANCE) onDismiss()
        distance.value = 0
      },
    },
  }
}
