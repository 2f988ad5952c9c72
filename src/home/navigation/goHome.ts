import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'

const isAside = (address: string | null) => /moments|chat/.test(address ?? '')

/** Leaves chat and moments, with all their pages at once, for the page from which the member entered them. */
export async function goHome(): Promise<void> {
  while (isAside(appHistory.get(-1)) && isAside(appHistory.get(-2))) appHistory.forgetCurrentPage()
  if (isAside(appHistory.get(-1)) && appHistory.get(-2)) await appHistory.goBack()
  else await router.push('/home')
}
