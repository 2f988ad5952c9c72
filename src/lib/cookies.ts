/**
 * Writes and reads cookies for the whole site, with names and values taken as they stand.
 */
const DAY = 86_400_000

export function setCookie(name: string, value = '', days?: number, secure = false): void {
  // Without `days`, or with 0, the cookie lasts for the browser session.
  const expires = days ? `; expires=${new Date(Date.now() + days * DAY).toUTCString()}` : ''
  document.cookie = `${name}=${value}${expires}; path=/${secure ? '; Secure' : ''}`
}

export function getCookie(name: string): string | null {
  const pieces = document.cookie.split(';').map((piece) => piece.trimStart())
  return pieces.find((piece) => piece.startsWith(`${name}=`))?.slice(name.length + 1) ?? null
}
