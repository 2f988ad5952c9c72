import { START_LOCATION, type NavigationHookAfter } from 'vue-router'
import { dialogs } from '@/ui/dialogs/dialogs'
import { viewKey } from './viewKey'

/** A dialog acts on the screen that opened it, so it must not stay over the one that a push or a link leads to. */
export const endScreenDialogs: NavigationHookAfter = (to, from, failure) => {
  if (!failure && from !== START_LOCATION && viewKey(to) !== viewKey(from)) dialogs.dismissWithScreen()
}
