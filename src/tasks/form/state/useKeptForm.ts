import { onScopeDispose } from 'vue'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { useKeptInput } from '@/shell/form/keptInput'
import { useIntent } from '@/shell/intents/useIntent'
import { isWaitingForPost } from '../../fields/createPost'
import { createForm } from './createForm'
import { readFormParams } from './formParams'

/** The form's model and files. They outlive the screen while a "post" field has led away to another form. */
export function useKeptForm() {
  const { input, isResumed, keep, reopen } = useKeptInput(() => {
    const intent = useIntent(routeParams.get('intentID'))
    return { intent, ...createForm(readFormParams(intent?.infos)) }
  })
  const { path } = router.currentRoute.value
  const isGivingWay = () => isWaitingForPost(path)
  onScopeDispose(() => {
    if (isGivingWay()) void keep()
  })

  return { ...input, isResumed, isGivingWay, reopen }
}
