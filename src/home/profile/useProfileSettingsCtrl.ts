/*
 * Runs the profile form for both a new and an existing member. The input is kept by useKeptInput,
 * checked through computed faults, and sent by useFormSubmit, which calls saveMember or
 * registerMember depending on whether the source holds a member. Faults are computed all the time
 * but shown only after the first attempt to submit. The connections last known from the server are
 * held beside the form, since the payload is built against them.
 */
import { computed, proxyRefs, ref, watch } from 'vue'
import { createFormInput } from '@/common/form/formInput'
import { nothingNew } from '@/common/sending/newEntry'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useKeptInput } from '@/common/form/useKeptInput'
import { readAgain } from '@/common/sending/readAgain'
import { passwordPolicy } from '@/common/password/passwordPolicy'
import { pictureUploadOf } from '@/common/profile/profilePicture'
import { failureText } from '@/core/errors/errorHandler'
import { HttpFailure, NO_ANSWER } from '@/core/http/request'
import { appHistory } from '@/core/navigation/appHistory'
import { t } from '@/i18n/lang'
import { isSame } from '@/lib/collections/keepSame'
import { isRecord, toFlag } from '@/lib/wire'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { toast } from '@/ui/toast/toast'
import { chosenGroupsOf } from './connections'
import { profileInWords } from './inWords'
import type { Profile } from './profile'
import { loadProfile, type ProfileSource } from './loadProfile'
import { profileAccess } from './profileAccess'
import { checkProfile, type ProfileErrors } from './profileChecks'
import { profileApi } from './profileApi'
import { toPayload } from './profilePayload'
import { registerMember, saveMember } from './saveProfile'

/**
 * Tries the most exact wording first: a missing answer has its own text, then come the server's
 * messages joined by spaces, then a general sentence. Errors of { email: 'Taken.', group:
 * 'Missing.' } read "Taken. Missing."
 */
function failureInWords(failure: unknown): string {
  if (failure instanceof HttpFailure && failure.status === NO_ANSWER) return failureText(failure)
  const errors = isRecord(failure) && isRecord(failure.data) && failure.data.errors
  const texts = typeof errors === 'object' && errors ? Object.values(errors).join(' ') : ''
  return (
    texts ||
    t('Something went wrong changing the settings of this user. Please contact the support team.', 'user')
  )
}

/**
 * The caller supplies the loaded source and showProblem, which is called when a submit attempt
 * finds a fault.
 */
export function useProfileSettingsCtrl(source: ProfileSource, showProblem: () => void) {
  const { zub, member, securitySettings } = source
  const {
    profile,
    uploadApi: picture,
    input,
  } = useKeptInput(
    () => {
      const profile = ref(source.profile)
      const uploadApi = pictureUploadOf(member?.ID, source.picture, member?.givenName)
      const inWords = (said: Profile) => profileInWords(said, source.languages)
      return {
        profile,
        uploadApi,
        input: createFormInput(() => profile.value, { inWords, uploads: uploadApi }),
      }
    },
    // Only a new member gets a password here.
    { isEdit: member !== undefined, isSecret: !member },
  )
  const access = computed(() => profileAccess(source))
  // A new picture is shown in all zubs, unless the member switches that off again.
  watch(
    () => picture.uploaded.at(-1)?.file_name,
    (file) => {
      if (file) for (const entry of profile.value.zubs) entry.showImage = true
    },
  )

  // Depends on the chosen groups, so a change of groups can change which passwords are accepted.
  // Without securitySettings there is no policy and no password fault.
  const policy = computed(
    () =>
      securitySettings &&
      passwordPolicy.get(
        securitySettings,
        profile.value.groups.map(({ ID }) => ID),
      ),
  )
  const pswdErrors = computed(() => policy.value?.hasErrors(profile.value.pwd1, profile.value.pwd2))
  // needsGroup is set after the spread so that it holds even if the access facts carry the same
  // key. A support member may be saved without a group.
  const faults = computed(() =>
    checkProfile(profile.value, {
      ...access.value,
      needsGroup: access.value.groupsConfigurable && !member?.support,
    }),
  )
  // Set by the first submit attempt and never reset, so from then on the messages follow the
  // typing.
  const isChecked = ref(false)
  const submitError = ref('')

  /** As the server has it. */
  let stored = chosenGroupsOf(source.profile.connections)
  // A function rather than a value, so each attempt reads the current form, picture ticket and
  // stored connections.
  const payload = () => ({ ...toPayload(profile.value, access.value, stored), ticket: picture.ticket })
  useLossPreventer({ isDirty: input.hasEntries })

  // Clears the last server message too, since it belongs to the previous attempt. Password faults
  // count along with the field faults.
  function isValid(): boolean {
    isChecked.value = true
    submitError.value = ''
    const isFaulty = Boolean(pswdErrors.value) || Object.values(faults.value).some(Boolean)
    if (isFaulty) showProblem()
    return !isFaulty
  }

  /** A new picture shows by its address or its size. */
  async function storedPicture(userID = member?.ID ?? 0) {
    // The newest upload is still the loaded picture, or there is none in either place, so the
    // server needn't be asked.
    if (picture.uploaded.at(-1)?.file_name === source.picture?.image) return undefined
    const { user: now, imageInfos } = await profileApi.read(userID)
    // Compares what the server has now with what was loaded. If either the address or the sizes
    // differ, the uploads count as stored; otherwise the result is an empty list.
    const isNew = now.image !== member?.image || !isSame(imageInfos, source.picture?.imageInfos)
    return toFlag(now.hasImage) && isNew ? picture.uploaded : []
  }

  const { submit, isSaving } = useFormSubmit({
    isValid,
    uploads: picture,
    storedFiles: storedPicture,
    // A manager may be at the same profile as its member.
    async catchUp() {
      // A new member has no server copy to compare with.
      if (!member) return
      const present = (await readAgain(loadProfile(member.ID))).profile
      // Must be renewed together with the form, or the next payload would describe its connection
      // changes against outdated choices.
      stored = chosenGroupsOf(present.connections)
      input.catchUp(present)
    },
    newest: member && nothingNew,
    // Both calls resolve with a member ID, which leave uses below; saveMember gives undefined when
    // nothing changed.
    send: () =>
      member
        ? saveMember(member, profile.value, payload())
        : registerMember(zub.ID, profile.value, payload()),
    onFailure: (failure) => (submitError.value = failureInWords(failure)),
    reasonOf: failureInWords,
    onSaved() {
      // The kept input is dropped only after success, so a failed save doesn't cost the member
      // their typing.
      input.forget()
      // The language that the member has just chosen may come a moment later.
      toast.success(() => t('Your changes have been saved.', 'user'))
    },
    // Without an ID there is no page to go to, so false is returned and no navigation starts here.
    leave: (userID) => (userID ? appHistory.leaveTo(`/user/detail/${userID}`) : false),
  })

  // Unwraps the refs for the template. Field and password errors are masked until isChecked is
  // set, while the submit error shows as soon as it has a text.
  return proxyRefs({
    profile,
    access,
    picture,
    policy: computed(() => policy.value?.getPolicy()),
    errors: computed((): ProfileErrors => (isChecked.value ? faults.value : {})),
    pswdErrors: computed(() => isChecked.value && pswdErrors.value),
    submitError,
    isSubmitting: isSaving,
    submit,
  })
}
