import { objectToQueryString } from '@/lib/objectToQueryString'
import { outside } from '@/platform/outside'
import { apiBase } from '../http/apiBase'

function openFeedbackWindow(query: string): void {
  const address = `${apiBase.get()}feedback/form${query}`
  outside.openWindow(address, 'feedback', 'width=600,height=520,left=100,top=100')
}

/** The web server's own support form, for when the app's screens cannot be relied on. */
export function fallbackFeedbackAction(): void {
  openFeedbackWindow('')
}

/** The same form, set to report the server fault with this hash. */
export function reportServerFault(hash: string): void {
  openFeedbackWindow(`?${objectToQueryString({ preSelect: 'error', hash })}`)
}
