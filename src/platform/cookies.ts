const dayInMs = 24 * 60 * 60 * 1000

/** Without `days` the cookie has no expiry date; a negative number removes it. */
export function setCookie(name: string, value: string, days?: number, secure = false): void {
  const expires = days ? `; expires=${new Date(Date.now() + days * dayInMs).toUTCString()}` : ''
  document.cookie = `${name}=${value}${expires}; path=/${secure ? '; secure' : ''}`
}

export function getCookie(name: string): string | null {
  const entry = document.cookie.split(/;\s*/).find((cookie) => cookie.startsWith(`${name}=`))
  return entry?.slice(name.length + 1) ?? null
}
