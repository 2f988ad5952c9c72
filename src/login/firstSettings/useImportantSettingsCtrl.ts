/*
 * Drives the first-settings wizard: it builds the steps, holds the entries, checks the step on
 * show and sends everything in one go after the last step. Steps and inputs are reactive, and an
 * effect stores them on each change until saving succeeds. `completeStep` leads forward and
 * finally into `submit`, whose failure either brings the member back to the password step or shows
 * a message.
 */
import { computed, proxyRefs, reactive, ref } from 'vue'
import { nothingNew } from '@/common/sending/newEntry'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { passwordPolicy } from '@/common/password/passwordPolicy'
import { unclear } from '@/core/errors/outcome'
import { hasChangedTo } from '@/core/session/newToken'
import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import { alert } from '@/shell/screen/alert'
import { useBackStep } from '@/shell/screen/useBackStep'
import { followUpApi, type ImportantSettings } from '../followUpApi'
import { initialInputs, perPrivacyZub, toPayload } from './inputs'
import { keepSteps, type KeptSteps } from './keptSteps'
import { checkStep } from './stepChecks'
import { buildSteps, stepToGoOnWith } from './steps'
import { usePictureUpload } from './usePictureUpload'

/** The body of a refusal or of an HTTP failure. */
const bodyOf = (failure: unknown) => (isRecord(failure) && isRecord(failure.data) ? failure.data : {})

/**
 * The way through the steps that `settings` asks for, from where the member was when the app ended, if it did. `onComplete` is
 * called once the server has taken them.
 */
export function useImportantSettingsCtrl(
  settings: ImportantSettings,
  kept: KeptSteps | null,
  onComplete: () => void,
) {
  const steps = reactive(buildSteps(settings))
  // Kept entries lie over the initial ones. PIN and passwords are never among them, so they start
  // blank after a restart, and a PIN step passed earlier counts as lacking again.
  const inputs = reactive({ ...initialInputs(settings), ...kept?.inputs })
  const policy = passwordPolicy.get(settings.passwordPolicy ?? [])
  const stepIndex = ref(
    kept ? stepToGoOnWith(steps, kept.step, (step) => checkStep(step, inputs, policy)) : 0,
  )
  const step = computed(() => steps[stepIndex.value])
  const picture = usePictureUpload(
    settings,
    kept?.picture,
    (mayShow) => (inputs.toShowImages = perPrivacyZub(settings, mayShow)),
  )
  // The rest pattern reads every field of `inputs`, so a change to any of them triggers storing.
  // It also keeps the PIN and the passwords out of the store.
  const forgetSteps = keepSteps(settings, () => {
    const { pin: _pin, password: _password, ...others } = inputs
    return { step: step.value, inputs: others, picture: picture.toKeep() }
  })

  // Errors stay hidden until the member tries to go on. After that the computed `error` follows
  // the input, so it vanishes as soon as the entry is right.
  const isChecked = ref(false)
  const wrongOld = ref(false)
  const genericError = ref('')
  const error = computed(() =>
    isChecked.value && step.value ? checkStep(step.value, inputs, policy) : undefined,
  )

  // The PIN goes out in a request of its own before the rest. If the save then fails, the next
  // attempt skips a PIN the server has already taken, unless the member has changed it.
  let acceptedPin = ''

  const { submit, isSaving } = useFormSubmit({
    async send() {
      const { new1: pin } = inputs.pin
      if (pin && pin !== acceptedPin) {
        await followUpApi.changePin(pin)
        acceptedPin = pin
      }
      await followUpApi.save(toPayload(settings, inputs, picture.ticket))
      return true
    },
    /** Without a new password it can simply be sent again. */
    newest: nothingNew,
    findOut: async () =>
      inputs.password.newPwd ? hasChangedTo(() => ({ password: inputs.password.newPwd })) : unclear,
    onFailure: showFailure,
    onSaved: forgetSteps,
    leave: () => onComplete(),
  })

  function showFailure(failure: unknown): void {
    const { error: code, error_msg } = bodyOf(failure)
    if (code === 'wrongOld') {
      // The server may object to the old password although no password step was asked for, so one
      // is added. If there is one, it is already last.
      if (steps.at(-1)?.kind !== 'newPwd') steps.push({ kind: 'newPwd' })
      // `goTo` resets `wrongOld`, so the flag must be set after it.
      goTo(steps.length - 1)
      wrongOld.value = true
    } else if (typeof error_msg === 'string' && error_msg) {
      genericError.value = error_msg
    } else {
      void alert(t('An unexpected error occured. Please inform the support team.', 'mobileApp'))
    }
  }

  function goTo(index: number): void {
    stepIndex.value = index
    isChecked.value = wrongOld.value = false
    genericError.value = ''
  }

  function completeStep(): void {
    // The new password has passed already; the corrected old one is for the server to judge.
    isChecked.value = !wrongOld.value
    // `error` is computed, so reading it here already reflects the line above. After a wrong old
    // password the check is off and the step passes.
    if (error.value) return
    if (!picture.isComplete()) {
      void picture.notReadyAlert(completeStep)
      return
    }
    const isLast = stepIndex.value === steps.length - 1
    // On the last step this goes to the same index, which clears the old messages before sending.
    goTo(isLast ? stepIndex.value : stepIndex.value + 1)
    if (isLast) void submit()
  }

  function stepBack(): void {
    // The entries are on their way while saving, so the step stays put until the outcome is known.
    if (!isSaving.value) goTo(Math.max(0, stepIndex.value - 1))
  }
  useBackStep(() => stepIndex.value > 0, stepBack)

  return proxyRefs({
    steps,
    stepIndex,
    step,
    inputs,
    policy,
    picture,
    error,
    wrongOld,
    genericError,
    isSubmitting: isSaving,
    completeStep,
    stepBack,
  })
}
