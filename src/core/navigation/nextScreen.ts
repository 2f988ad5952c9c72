import { computed, readonly, ref } from 'vue'
import { router } from './router'

/** A number, because a member who does not want to wait may open another screen meanwhile. */
const underWay = ref(0)

/** A screen's code is on its way, and the screen before it still on show. */
export const isScreenOnItsWay = computed(
  () => underWay.value > 0 && router.currentRoute.value.matched.length > 0,
)

/** `load` fetches the code of the screen that opens next. */
export async function bringScreen(load: () => Promise<void>): Promise<void> {
  underWay.value++
  try {
    await load()
  } finally {
    underWay.value--
  }
}

const isUnderWay = ref(false)
router.beforeEach(() => void (isUnderWay.value = true))
router.afterEach(() => void (isUnderWay.value = false))
router.onError(() => void (isUnderWay.value = false))

/** From the step that leads to another address until the screen on show has gone, or stays after all. */
export const isLeaving = readonly(isUnderWay)
