import { onWatcherCleanup, ref, watch, type Ref } from 'vue'
import { rootBus } from '@/lib/rootBus'
import { pageFlags } from '@/shell/screen/pageFlags'
import { useResizeObserver } from '@/ui/sizing/useResizeObserver'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** False while a comment field has the focus: the create button would cover it. */
    fabButtonPresent: [present: boolean]
  }
}

/** The tap that takes the focus away must land before anything moves. */
const SETTLE_MS = 300

/** While the field has the focus the bars make room, and the form stays in sight as it grows or the keyboard rises. */
export function useKeyboardRoom(form: Readonly<Ref<HTMLElement | null>>) {
  const hasFocus = ref(false)
  let hidesBottomBar = false
  const keepInSight = () => form.value?.scrollIntoView({ block: 'nearest' })
  useResizeObserver(() => (hasFocus.value ? form.value : null), keepInSight)

  watch(hasFocus, (isTyping) => {
    if (!isTyping) return
    hidesBottomBar = pageFlags.showbottombar
    rootBus.emit('bottomBarPresent', false)
    rootBus.emit('fabButtonPresent', false)
    window.visualViewport?.addEventListener('resize', keepInSight)
    onWatcherCleanup(() => {
      window.visualViewport?.removeEventListener('resize', keepInSight)
      if (hidesBottomBar) rootBus.emit('bottomBarPresent', true)
      rootBus.emit('fabButtonPresent', true)
    })
  })

  let blurTimer: ReturnType<typeof setTimeout> | undefined
  return {
    hasFocus,
    focusCommentField: (): void => {
      clearTimeout(blurTimer)
      hasFocus.value = true
    },
    blurCommentField: (): void => {
      blurTimer = setTimeout(() => (hasFocus.value = false), SETTLE_MS)
    },
    /** For when all is written. The field gives up the focus to its form if it keeps a screen's buttons away. */
    finishWriting: (): void => {
      const field = document.activeElement
      if (hidesBottomBar && field instanceof HTMLElement && form.value?.contains(field))
        form.value.focus({ preventScroll: true })
    },
  }
}
