/*
 * Holds the form for requesting a new password. The fields for name and zub fill in later from
 * what the last login left in the store. A request needs a user name or a surname; once the server
 * accepts it, `isRequested` turns true, and any failure ends up as text in `error`.
 */
import { proxyRefs, ref, watch } from 'vue'
import { failureText } from '@/core/errors/errorHandler'
import { sendWatched } from '@/core/errors/lostAnswer'
import { useAction } from '@/core/errors/useAction'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, RefusedError } from '@/core/http/answers'
import { t, tKey } from '@/i18n/lang'
import { useLastName, useLastZub } from '../rememberedLogin'

/**
 * The reason of a refusal serves as a translation key; other failures, and refusals without a
 * reason, get the general text.
 */
const wordFailure = (failure: unknown) =>
  failure instanceof RefusedError && failure.reason ? tKey(failure.reason, 'user') : failureText(failure)

export function useForgotPWDCtrl() {
  const { username, clearName } = useLastName()
  const zub = useLastZub()
  const givenname = ref('')
  const surname = ref('')
  const error = ref('')
  const isRequested = ref(false)
  // The stored name and zub arriving late count as changes too, and likewise clear the error.
  watch([username, givenname, surname, zub], () => (error.value = ''))

  const { run: requestNewPassword, isBusy: submitted } = useAction(
    async () => {
      // A given name alone is not enough.
      error.value = username.value || surname.value ? '' : t('Please enter your name.', 'user')
      if (error.value) return
      const request = {
        givenName: givenname.value,
        surName: surname.value,
        zubID: zub.value?.ID,
        name: username.value,
      }
      await sendWatched(() => ajax('user/requestNewPWD').post(request).then(ensureNotRefused), 'action')
      isRequested.value = true
    },
    (failure) => (error.value = wordFailure(failure)),
  )

  return proxyRefs({
    zub,
    username,
    givenname,
    surname,
    error,
    isRequested,
    submitted,
    requestNewPassword,
    clearName,
  })
}
