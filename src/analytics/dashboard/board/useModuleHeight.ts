import { computed, ref, type Ref } from 'vue'
import { SMALLEST, storedHeight } from './moduleHeight'

/** One tap on "smaller" or "larger". */
const STEP = 40

/** A module's height: the stored one, or while its edge is dragged the one under the finger. */
export function useModuleHeight(
  config: () => Record<string, unknown>,
  body: Readonly<Ref<HTMLElement | null>>,
  save: (height: number) => unknown,
) {
  const dragged = ref<number>()
  const mainHeight = computed(() => dragged.value ?? storedHeight(config()))

  /** The height that a module takes up now, if none is stored for it. For a chart, that of its drawing. */
  function present(): number {
    const sized = body.value?.querySelector('canvas')?.parentElement ?? body.value
    return mainHeight.value ?? sized?.offsetHeight ?? SMALLEST
  }
  const bounded = (height: number) => Math.max(SMALLEST, Math.round(height))

  function onResizeMouseDown(press: PointerEvent): void {
    if (!(press.currentTarget instanceof HTMLElement)) return
    press.preventDefault()
    const handle = press.currentTarget
    const start = present()
    // Measured against the page, which may scroll under the finger.
    const top = () => body.value?.getBoundingClientRect().top ?? 0
    const offset = press.clientY - top()
    handle.setPointerCapture(press.pointerId)

    const onMove = ({ clientY }: PointerEvent) => (dragged.value = bounded(start + clientY - top() - offset))
    function onEnd(): void {
      handle.removeEventListener('pointermove', onMove)
      if (dragged.value !== undefined) save(dragged.value)
      dragged.value = undefined
    }
    handle.addEventListener('pointermove', onMove)
    handle.addEventListener('lostpointercapture', onEnd, { once: true })
  }

  return {
    mainHeight,
    onResizeMouseDown,
    smaller: () => save(bounded(present() - STEP)),
    larger: () => save(bounded(present() + STEP)),
  }
}
