import { computed, reactive, ref } from 'vue'
import { passwordPolicy } from '@/common/password/passwordPolicy'
import { useLoadOnce } from '@/core/http/useLoad'
import { zubs } from '@/core/zubs/zubs'
import { credentialsApi, DEFAULT_PASSWORD_RULES } from './credentialsApi'

/** A new password for a member, checked against their policy, or the general one while that cannot be had. */
export function useNewPassword(userID: number) {
  const { data: rules } = useLoadOnce(() => credentialsApi.rulesFor(userID))
  const checker = computed(() =>
    passwordPolicy.get(rules.value ?? DEFAULT_PASSWORD_RULES, zubs.getUser2Groups(userID)),
  )
  const new1 = ref('')
  const new2 = ref('')
  return reactive({
    new1,
    new2,
    policy: computed(() => checker.value.getPolicy()),
    errors: computed(() => checker.value.hasErrors(new1.value, new2.value)),
  })
}
