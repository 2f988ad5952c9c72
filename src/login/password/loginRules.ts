import { mark } from '@/i18n/lang'

export interface Credentials {
  name: string
  password: string
}

/** Why the input is not worth sending, as a key of the category "user". */
export function findInputFault(username: string, password: string): string | undefined {
  if (!username || !password) return mark('Enter name and password', 'user')
  if (/^\d{1,7}$/.test(password)) {
    return mark('Please make sure you are entering your password, not your pin code!', 'user')
  }
  return undefined
}

/** Members of a zub that signs on elsewhere start on that screen, unless the address says otherwise. */
export function prefersSso(
  zub: { preferredLoginView?: string; ssoOptions?: unknown } | undefined,
  startupUrl: string,
): boolean {
  if (!zub || startupUrl.includes('&noSSO')) return false
  return (
    zub.preferredLoginView === 'sso' || (zub.preferredLoginView !== 'password' && Boolean(zub.ssoOptions))
  )
}
