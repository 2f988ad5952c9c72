import { ref } from 'vue'
import { fitImage } from '@/core/http/fitImage'
import type { UserRecord } from '@/core/members/records'

const nobody = (): UserRecord => ({ ID: 0, name: '', homezubID: 0 })

const member = ref(nobody())
const loggedIn = ref(false)
let cleared = false

/** The state under `user`, for modules that `user` itself builds on. */
export const userCore = {
  /** The current member. The `ID` is 0 before the login and after the logout. */
  get: (): UserRecord => member.value,

  update: (fields: Partial<UserRecord>): void => {
    const record = { ...member.value, ...fields }
    const fitted = (size: number) =>
      record.image ? fitImage(`${record.image}?v=${record.lastChange ?? ''}`, size, size) : undefined
    member.value = { ...record, image30px: fitted(30), image100px: fitted(100) }
    cleared = false
  },

  clear(): void {
    member.value = nobody()
    cleared = true
  },

  /** Tells the time after a logout from the time before the first login. */
  isCleared: (): boolean => cleared,

  isLoggedIn: (): boolean => loggedIn.value,
  setLoggedIn(): void {
    loggedIn.value = true
  },
  setLoggedOut(): void {
    loggedIn.value = false
  },
}
