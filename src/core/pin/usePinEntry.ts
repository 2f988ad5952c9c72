/*
 * Holds what the member types into the PIN dialog and decides when it is sent off. Digits go
 * through addNumber, which may check a PIN while it is typed; confirm handles the button for PIN
 * and password alike. Both pass their answer to check, which asks the server and calls finish only
 * if it is right. Without autoCheckPin nothing is asked, and confirm hands the answer straight to
 * finish.
 */
import { ref } from 'vue'
import { HttpFailure, NO_ANSWER } from '@/core/http/request'
import { isLockBeforeStep } from '@/core/session/detours/confirmationDetour'
import { askToLogInAgain } from '@/core/session/detours/loginDetour'
import { t } from '@/i18n/lang'
import { isCorrect } from './pinApi'
import { SHORTEST_PIN, type PinAnswer, type PinConfig } from './pinConfig'

/** The state of the PIN dialog. `addNumber` takes a digit, "clear" or "delete". */
export function usePinEntry(config: PinConfig, finish: (answer: PinAnswer) => void) {
  const pin = ref('')
  const passwordAlternative = ref('')
  const asksPassword = ref(config.onlyPwd ?? false)
  const error = ref(config.showError ?? '')
  const isChecking = ref(false)

  /** A new login proves as much as the PIN, and leads to the step before which the server checks none. */
  const isMember = (answer: PinAnswer): Promise<boolean> =>
    isCorrect(answer).catch(async (failure: unknown) => {
      // Any other failure goes on to check, which must not mistake it for a wrong answer.
      if (!(failure instanceof HttpFailure && isLockBeforeStep(failure))) throw failure
      await askToLogInAgain()
      return true
    })

  /** Undefined when the server could not tell. */
  async function check(answer: PinAnswer): Promise<boolean | undefined> {
    try {
      const correct = await isMember(answer)
      if (correct) finish(answer)
      return correct
    } catch (failure) {
      if (failure instanceof HttpFailure && failure.status === NO_ANSWER) {
        error.value = t(
          'Your internet connection failed! Your pin cannot be checked at the moment. Please make sure to regain your connection to unlock your app.',
          'user',
        )
      }
      return undefined
    }
  }

  function addNumber(key: string): void {
    error.value = ''
    if (key === 'clear') {
      pin.value = ''
    } else if (key === 'delete') {
      pin.value = pin.value.slice(0, -1)
    } else {
      // With a shortest PIN of 4, typing 123456 asks about 1234, 12345 and 123456.
      pin.value += key
      // A wrong PIN is no error yet: the member may not have typed all of it.
      if (config.autoCheckPin && pin.value.length >= SHORTEST_PIN) void check({ pin: pin.value })
    }
  }

  async function confirm(): Promise<void> {
    if (isChecking.value) return
    // The ref itself is picked, not its value, so that a wrong answer can be cleared below.
    const field = asksPassword.value ? passwordAlternative : pin
    if (!field.value) {
      error.value = asksPassword.value
        ? t('Please enter your password.', 'user')
        : t('Please enter your pin code.', 'user')
      return
    }
    const answer = asksPassword.value ? { password: field.value } : { pin: field.value }
    if (!config.autoCheckPin) {
      finish(answer)
      return
    }

    error.value = ''
    isChecking.value = true
    const correct = await check(answer)
    isChecking.value = false
    // Keeps the message about the connection if check has set one.
    if (correct === undefined) error.value ||= t('Unknown error', 'user')
    // Only a definite no empties the field; if the server could not tell, the member can confirm
    // the same input again.
    if (correct !== false) return
    field.value = ''
    error.value = 'pin' in answer ? t('Your pin code was incorrect', 'user') : t('wrongPwd', 'user')
  }

  function switchInput(): void {
    asksPassword.value = !asksPassword.value
    error.value = ''
  }

  return { pin, passwordAlternative, asksPassword, error, isChecking, addNumber, confirm, switchInput }
}
