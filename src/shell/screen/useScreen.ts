import { computed, type MaybeRefOrGetter } from 'vue'
import { router } from '@/core/navigation/router'
import { is_offline } from '@/core/session/connection'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { getZubType } from '@/core/zubs/zubType'
import { toFlag } from '@/lib/wire'
import { usePageHeader, type HeaderState } from '../header/pageHeader'

const facts = {
  user: computed(user.get),
  is_offline,
  zubType: computed(getZubType),
  isExternalUserInAllZubs: computed(() =>
    zubs.getArray().every((zub) => {
      const entry = zub.users[user.get().ID]
      return !entry || entry.isExternal
    }),
  ),
  hideUserPieCharts: computed(() => toFlag(zubs.get()[zubGlobals.zub?.ID ?? 0]?.hideUserPieCharts)),
}

/**
 * A screen's first call: declares its header, sends a visitor to the login, and gives what most screens ask.
 *
 *     const { user } = useScreen(() => ({ title: t('Tasks', 'tasks'), menu: [mayExport.value && exportAction] }))
 */
export function useScreen(header?: MaybeRefOrGetter<HeaderState>, { requireLogin = true } = {}) {
  if (header) usePageHeader(header)
  if (requireLogin && !user.isLoggedIn()) void router.replace('/')
  return facts
}
