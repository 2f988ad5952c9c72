import { randomText } from '@/lib/random'
import { getCookie, setCookie } from './cookies'
import { getDeviceInfo } from './device'

const alphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'

/** Names this device to the server at login and for push: the phone's own ID, else one kept in a cookie. */
export function getDeviceId(): string {
  const known = [getDeviceInfo()?.uuid, getCookie('deviceID')].find(Boolean)
  if (known) return known

  const id = randomText(alphabet, 32)
  setCookie('deviceID', id)
  return id
}
