import { computed, proxyRefs, ref, watch } from 'vue'
import { sendWatched } from '@/core/errors/lostAnswer'
import { useAction, type Action } from '@/core/errors/useAction'
import { useLoad } from '@/core/http/useLoad'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { toFlag } from '@/lib/wire'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { useSentForm } from '@/shell/form/sentForm'
import { getUserHomeZub } from '@/shell/members/memberFacts'
import { toast } from '@/ui/toast/toast'
import { useInstantSave } from '../useInstantSave'
import { checkAddressChange } from './emailRules'
import { emailSettingsApi, type EmailOptions } from './emailSettingsApi'

export function useSettingsEmailSettingsCtrl() {
  const load = useLoad(emailSettingsApi.read)
  const { data, reload } = load
  const { settings, change } = useInstantSave(data)

  const emailNew = ref('')
  const confirm = ref('')
  const options = ref<EmailOptions>()
  const submitted = ref(false)
  const isChanged = computed(() => emailNew.value !== '' && emailNew.value !== data.value?.email)
  const wrongField = computed(() =>
    checkAddressChange(data.value?.email ?? '', emailNew.value, confirm.value),
  )

  function fillForm(): void {
    emailNew.value = data.value?.email ?? ''
    confirm.value = ''
    options.value = data.value && { ...data.value.options }
    submitted.value = false
  }
  // Only the first answer: the reads that follow a switch must not take away what is being typed.
  watch(data, fillForm, { once: true })

  async function saveSetting(area: string, key: string, active: boolean): Promise<void> {
    await change(
      ({ areas }) => (areas[area] = { ...areas[area], [key]: active }),
      () => emailSettingsApi.setSwitch(area, key, active),
    )
    await reload()
  }

  async function sendChanges(): Promise<void> {
    if (!data.value || !options.value) return
    if (isChanged.value) {
      const email = emailNew.value
      await sendWatched(() => emailSettingsApi.changeEmail(user.get().ID, email))
      data.value = { ...data.value, email }
      user.updateUser({ ...user.get(), email })
    }
    const sent = { ...options.value }
    await sendWatched(() => emailSettingsApi.setOptions(sent))
    data.value = { ...data.value, options: sent }
    await reload()
  }
  useLossPreventer({ isDirty: () => isChanged.value })
  const save: Action<[]> = useAction(() => sendForm(sendChanges))
  const sendForm = useSentForm()

  async function submit(): Promise<void> {
    submitted.value = true
    if (wrongField.value || save.isBusy.value) return
    if (await save.run()) {
      fillForm()
      toast.success(t('Your changes have been saved.', 'user'))
    } else {
      // A switch reads as the state of things, so it shows what the server holds. The typed address stays.
      options.value = data.value && { ...data.value.options }
    }
  }

  return proxyRefs({
    settings,
    load,
    emailNew,
    confirm,
    options,
    isChanged,
    error: computed(() => submitted.value && wrongField.value),
    mailLocked: computed(() =>
      toFlag(getUserHomeZub(user.get().ID).userProfileRestrictions?.lockedProfileFields?.email),
    ),
    isSaving: save.isBusy,
    saveSetting,
    submit,
  })
}
