import { readonly, ref } from 'vue'
import { rootBus } from '@/lib/rootBus'

const progress = ref(0)
const show = ref(false)

/** How far the login has come, in percent. Held app-wide, since the login starts before any screen exists. */
export const loginProgress = { progress: readonly(progress), show: readonly(show) }

export function followLoginProgress(): void {
  rootBus.on('loginProgress', (step) => {
    progress.value = 'set' in step ? step.set : progress.value + step.add
    show.value = progress.value < 100
  })
  for (const event of ['loginInterupt', 'loginFailed', 'logoutComplete'] as const) {
    rootBus.on(event, () => {
      progress.value = 0
      show.value = false
    })
  }
}
