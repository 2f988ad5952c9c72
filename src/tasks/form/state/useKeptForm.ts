import { onScopeDispose } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { router } from '@/core/navigation/router'
import { isWaitingForPost } from '../../fields/createPost'
import { createForm } from './createForm'
import type { FormParams } from './formParams'

type Form = ReturnType<typeof createForm>

const kept = new Map<string, Form>()

const slotOf = ({ path, query }: RouteLocationNormalized) => [path, query.intentID].join()

/** Until the member returns to it, or goes on to a screen that no form has asked for. */
function keep(slot: string, form: Form): void {
  kept.set(slot, form)
  const stop = router.afterEach((to, _from, failure) => {
    if (failure) return
    if (slotOf(to) === slot) stop()
    else if (!to.query.intentID) {
      stop()
      kept.delete(slot)
    }
  })
}

/** The form's model and files. They outlive the screen while a "post" field has led away to another form. */
export function useKeptForm(params: FormParams) {
  const route = router.currentRoute.value
  const slot = slotOf(route)
  const resumed = kept.get(slot)
  kept.delete(slot)
  const form = resumed ?? createForm(params)

  const isGivingWay = () => isWaitingForPost(route.path)
  onScopeDispose(() => isGivingWay() && keep(slot, form))

  return { ...form, isResumed: resumed !== undefined, isGivingWay }
}
