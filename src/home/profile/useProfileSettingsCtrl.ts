import { computed, proxyRefs, ref, watch } from 'vue'
import { passwordPolicy } from '@/common/password/passwordPolicy'
import { pictureUploadOf } from '@/common/profile/profilePicture'
import { failureText } from '@/core/errors/errorHandler'
import { useAction } from '@/core/errors/useAction'
import { HttpFailure, NO_ANSWER } from '@/core/http/request'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { toast } from '@/ui/toast/toast'
import type { ProfileSource } from './loadProfile'
import { profileAccess } from './profileAccess'
import { checkProfile, type ProfileErrors } from './profileChecks'
import { toPayload } from './profilePayload'
import { registerMember, saveMember } from './saveProfile'

function failureInWords(failure: unknown): string {
  if (failure instanceof HttpFailure && failure.status === NO_ANSWER) return failureText(failure)
  const errors = isRecord(failure) && isRecord(failure.data) && failure.data.errors
  const texts = typeof errors === 'object' && errors ? Object.values(errors).join(' ') : ''
  return (
    texts ||
    t('Something went wrong changing the settings of this user. Please contact the support team.', 'user')
  )
}

export function useProfileSettingsCtrl(source: ProfileSource) {
  const { zub, member, securitySettings } = source
  const profile = ref(source.profile)
  const access = computed(() => profileAccess(source))

  const picture = pictureUploadOf(member?.ID, source.picture, member?.givenName)
  // Whoever chooses a new picture means it to be seen.
  watch(
    () => picture.uploaded.at(-1)?.file_name,
    (file) => {
      if (file) for (const entry of profile.value.zubs) entry.showImage = true
    },
  )

  const policy = computed(
    () =>
      securitySettings &&
      passwordPolicy.get(
        securitySettings,
        profile.value.groups.map(({ ID }) => ID),
      ),
  )
  const pswdErrors = computed(() => policy.value?.hasErrors(profile.value.pwd1, profile.value.pwd2))
  const faults = computed(() =>
    checkProfile(profile.value, {
      ...access.value,
      needsGroup: access.value.groupsConfigurable && !member?.support,
    }),
  )
  const isChecked = ref(false)
  const submitError = ref('')

  const payload = computed(() => ({ ...toPayload(profile.value, access.value), ticket: picture.ticket }))
  let savedState = JSON.stringify(payload.value)
  useLossPreventer({ isDirty: () => JSON.stringify(payload.value) !== savedState })

  const send = useAction(
    async () => {
      const sent = payload.value
      const userID = await (member
        ? saveMember(member, profile.value, sent)
        : registerMember(zub.ID, profile.value, sent))
      savedState = JSON.stringify(payload.value)
      toast.success(t('Your changes have been saved.', 'user'))
      if (!userID) return
      appHistory.forgetCurrentPage()
      await router.replace(`/user/detail/${userID}`)
    },
    (failure) => (submitError.value = failureInWords(failure)),
  )

  /** False when the input has to be mended first. */
  function submit(): boolean {
    isChecked.value = true
    submitError.value = ''
    if (pswdErrors.value || Object.values(faults.value).some(Boolean)) return false
    void (picture.uploadIsReady() ? send.run() : picture.notReadyAlert(send.run))
    return true
  }

  return proxyRefs({
    profile,
    access,
    picture,
    policy: computed(() => policy.value?.getPolicy()),
    errors: computed((): ProfileErrors => (isChecked.value ? faults.value : {})),
    pswdErrors: computed(() => isChecked.value && pswdErrors.value),
    submitError,
    isSubmitting: send.isBusy,
    submit,
  })
}
