import { checkAddress } from '@/platform/outside'

/** The web address that a shared link opens; "" for anything else that stood in the message. */
export function linkAddress(url: string): string {
  return checkAddress(url.startsWith('www.') ? `http://${url}` : url)?.href ?? ''
}
