import { computed, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'

interface PassedTitle {
  text: string
  /** Draws how the item stands. */
  state?: () => unknown
}

const titles = shallowRef<readonly (() => PassedTitle)[]>([])

/** The title of the item on show, once it has scrolled out at the top. The page header takes it up. */
export const passedTitle = computed(() => titles.value.at(-1)?.())

export function usePassedTitle(heading: Readonly<Ref<HTMLElement | null>>, title: () => PassedTitle): void {
  const isPassed = ref(false)

  watch(
    heading,
    (element, _previous, onCleanup) => {
      if (!element || element.closest('dialog')) return
      const observer = new IntersectionObserver(([entry]) => {
        isPassed.value =
          entry !== undefined && !entry.isIntersecting && entry.boundingClientRect.top < innerHeight / 2
      })
      observer.observe(element)
      onCleanup(() => observer.disconnect())
    },
    { flush: 'post' },
  )

  const withdraw = () => (titles.value = titles.value.filter((one) => one !== title))
  watch(isPassed, (has) => {
    withdraw()
    if (has) titles.value = [...titles.value, title]
  })
  onScopeDispose(withdraw)
}
