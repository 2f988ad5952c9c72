/*
 * Drives the e-mail settings page, which saves in two ways. Switches and options go through
 * useInstantSave and are read again afterwards, while a new address is typed into a kept form and
 * sent by useFormSubmit. Both work on the same loaded data, and the form is refilled whenever the
 * address in that data changes.
 */
import { computed, proxyRefs, reactive, ref, watch } from 'vue'
import { createFormInput } from '@/common/form/formInput'
import { nothingNew } from '@/common/sending/newEntry'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useKeptInput } from '@/common/form/useKeptInput'
import { useLoad } from '@/core/http/useLoad'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { toFlag } from '@/lib/wire'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { getUserHomeZub } from '@/shell/members/memberFacts'
import { useOpenForm } from '@/ui/fields/openForms'
import { toast } from '@/ui/toast/toast'
import { useInstantSave } from '../useInstantSave'
import { checkAddressChange } from './emailRules'
import { emailSettingsApi, type EmailOptions } from './emailSettingsApi'

/** A new address is a form, since it has to be typed twice. Everything else is saved with its tap. */
export function useSettingsEmailSettingsCtrl() {
  const load = useLoad(emailSettingsApi.read)
  const { data, reload } = load
  const { settings, change } = useInstantSave(data)

  const { form, input } = useKeptInput(() => {
    const form = reactive({ emailNew: '', confirm: '' })
    return { form, input: createFormInput(() => form) }
  })
  // Holds the address error back until the first attempt to submit.
  const submitted = ref(false)
  const email = computed(() => data.value?.email ?? '')
  const open = useOpenForm()
  /** What was sent without an answer can be taken back. */
  const isChanged = computed(
    () => form.emailNew !== '' && (form.emailNew !== email.value || open.tried !== undefined),
  )
  const wrongField = computed(() => checkAddressChange(email.value, form.emailNew, form.confirm))
  // Prefills the current address and empties the confirmation. The watcher isn't immediate, so
  // until an address arrives the form stays empty, which isChanged treats as no change.
  const showEmail = () => input.fill(() => Object.assign(form, { emailNew: email.value, confirm: '' }))
  watch(email, showEmail)

  // Copies the area before setting one key, so its other switches survive; an area that isn't
  // there yet starts out empty.
  async function saveSetting(area: string, key: string, active: boolean): Promise<void> {
    await change(
      ({ areas }) => (areas[area] = { ...areas[area], [key]: active }),
      () => emailSettingsApi.setSwitch(area, key, active),
    )
    await reload()
  }

  // The changed part is merged into the draft first and the whole set is sent from there, because
  // the request carries all the options at once.
  async function saveOptions(changed: Partial<EmailOptions>): Promise<void> {
    await change(
      (draft) => (draft.options = { ...draft.options, ...changed }),
      ({ options }) => emailSettingsApi.setOptions(options),
    )
    await reload()
  }

  useLossPreventer({ isDirty: () => isChanged.value })
  const { submit, isSaving } = useFormSubmit({
    // The flag is set before the check so that a refused attempt shows its message. An unchanged
    // address isn't sent unless an earlier attempt stayed unanswered.
    isValid() {
      submitted.value = true
      return isChanged.value && !wrongField.value
    },
    newest: nothingNew,
    async send() {
      // Taken before the request, so typing meanwhile can't alter which address is reported as
      // saved.
      const { emailNew } = form
      await emailSettingsApi.changeEmail(user.get().ID, emailNew)
      return emailNew
    },
    // Updates the loaded data and the session's user, so both show the new address without another
    // read.
    onSaved(saved) {
      if (data.value) data.value = { ...data.value, email: saved }
      user.updateUser({ ...user.get(), email: saved })
    },
    // The member stays on the page, so the form is put back by hand: kept input dropped, fields
    // refilled, error flag lowered.
    leave() {
      input.forget()
      showEmail()
      submitted.value = false
      toast.success(t('Your changes have been saved.', 'user'))
      return false
    },
  })

  // error is false until a submit attempt, then the name of the wrong field, if there is one.
  // mailLocked comes from the restrictions of the member's home zub.
  return proxyRefs({
    settings,
    load,
    form,
    isChanged,
    error: computed(() => submitted.value && wrongField.value),
    mailLocked: computed(() =>
      toFlag(getUserHomeZub(user.get().ID).userProfileRestrictions?.lockedProfileFields?.email),
    ),
    isSaving,
    saveSetting,
    saveOptions,
    submit,
  })
}
