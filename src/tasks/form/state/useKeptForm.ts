import { useLastingInput } from '@/common/form/useLastingInput'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { useIntent } from '@/shell/intents/useIntent'
import { isWaitingForPost } from '../../fields/createPost'
import { createForm } from './createForm'
import { readFormParams } from './formParams'

/** The form's model and files. They outlive the screen while a "post" field has led away to another form. */
export function useKeptForm() {
  const { path } = router.currentRoute.value
  const isGivingWay = () => isWaitingForPost(path)
  let isResumed = true
  const input = useLastingInput(() => {
    isResumed = false
    const intent = useIntent(routeParams.get('intentID'))
    return { intent, ...createForm(readFormParams(intent?.infos)) }
  }, isGivingWay)
  return { ...input, isResumed, isGivingWay }
}
