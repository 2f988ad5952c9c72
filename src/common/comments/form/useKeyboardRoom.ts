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

/** More than a browser's own bars take. */
const KEYBOARD_PX = 150

/** While the field has the focus the bars make room, and the form stays in sight as it grows or the keyboard rises. */
export function useKeyboardRoom(form: Readonly<Ref<HTMLElement | null>>) {
  const hasFocus = ref(false)
  let hidesBottomBar = false
  const keepInSight = () => form.value?.scrollIntoView({ block: 'nearest' })
  useResizeObserver(() => (hasFocus.value ? form.value : null), keepInSight)

  /** For when all is written. The field gives up the focus to its form if it keeps a screen's buttons away. */
  function finishWriting(): void {
    const field = document.activeElement
    if (hidesBottomBar && field instanceof HTMLElement && form.value?.contains(field))
      form.value.focus({ preventScroll: true })
  }

  watch(hasFocus, (isTyping) => {
    const viewport = window.visualViewport
    if (!isTyping || !viewport) return
    let lowest = viewport.height
    function follow() {
      const { height = 0 } = viewport ?? {}
      lowest = Math.min(lowest, height)
      // The phone's Back puts the keyboard away, but leaves the focus in the field.
      if (height > lowest + KEYBOARD_PX) finishWriting()
      else keepInSight()
    }
    hidesBottomBar = pageFlags.showbottombar
    rootBus.emit('bottomBarPresent', false)
    rootBus.emit('fabButtonPresent', false)
    viewport.addEventListener('resize', follow)
    onWatcherCleanup(() => {
      viewport.removeEventListener('resize', follow)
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
    finishWriting,
  }
}
