import { ref, type Ref } from 'vue'
import { userService } from '@/core/members/userService'
import { userCore } from '@/core/session/userCore'

/**
 * Whether the current member has a password, or signs on elsewhere; undefined until that is known. The login need not
 * have told.
 */
export function useHasPassword(): Readonly<Ref<boolean | undefined>> {
  const { ID, passwordsDisabled } = userCore.get()
  const hasPassword = ref(passwordsDisabled === undefined ? undefined : !passwordsDisabled)
  if (hasPassword.value === undefined) {
    userService.getUser(ID).then(
      (member) => (hasPassword.value = !member.passwordsDisabled),
      () => undefined,
    )
  }
  return hasPassword
}
