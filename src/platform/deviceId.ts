import { getCookie, setCookie } from './cookies'
import { getDeviceInfo } from './device'

const alphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'

function makeid(): string {
  return Array.from({ length: 32 }, () => alphabet[Math.floor(Math.random() * alphabet.length)]).join('')
}

/** Names this device to the server at login and for push: the phone's own ID, else one kept in a cookie. */
export function getDeviceId(): string {
  const known = [getDeviceInfo()?.uuid, getCookie('deviceID')].find(Boolean)
  if (known) return known

  const id = makeid()
  setCookie('deviceID', id)
  return id
}
