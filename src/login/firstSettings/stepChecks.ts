/*
 * Decides whether the member may leave a step: a switch on its kind picks the check, which gives
 * an error key, or undefined when the entries pass. The checks depend only on their arguments, so
 * the controller can use them both for the step on show and for finding the step to resume at.
 */
import { isAcceptablePin } from '@/common/password/newPin'
import type { PasswordChecker } from '@/common/password/passwordPolicy'
import { isGender } from '@/common/profile/gender'
import type { Inputs } from './inputs'
import type { Step } from './steps'

export type StepError =
  | 'abbNotAccepted'
  | 'newPinNotAccepted'
  | 'genderNotChosen'
  | 'emailsNotMatched'
  | 'emailsNotValid'
  | 'emailForSummary'
  | 'emailForNewsletter'
  | 'passwordPolicy'
  | 'notDifferentNew'

const EMAIL = /^[^@ ]+@([^@. ]+\.)+[a-z\d.]+$/

function checkEmail({
  email,
  repeat,
  hadNotificationSummary,
  subscribedNewsletter,
}: Inputs): StepError | undefined {
  if (email !== repeat) return 'emailsNotMatched'
  // From here on both fields are equal. A missing address is fine unless the summary or the
  // newsletter needs one.
  if (email) return EMAIL.test(email) ? undefined : 'emailsNotValid'
  if (hadNotificationSummary) return 'emailForSummary'
  return subscribedNewsletter ? 'emailForNewsletter' : undefined
}

function checkPassword(
  { old, newPwd, confirm }: Inputs['password'],
  policy: PasswordChecker,
): StepError | undefined {
  if (policy.hasErrors(newPwd, confirm)) return 'passwordPolicy'
  return newPwd === old ? 'notDifferentNew' : undefined
}

/** What keeps the member on a step, if anything. */
export function checkStep(step: Step, inputs: Inputs, policy: PasswordChecker): StepError | undefined {
  switch (step.kind) {
    case 'abb':
      return inputs.acceptedAbb[step.zubID] ? undefined : 'abbNotAccepted'
    case 'newPin':
      return isAcceptablePin(inputs.pin) ? undefined : 'newPinNotAccepted'
    case 'gender':
      // Both fields must hold a gender, so a known `gender` with no choice made still keeps the
      // member here.
      return isGender(inputs.gender) && isGender(inputs.chosenGender) ? undefined : 'genderNotChosen'
    case 'emailSettings':
      return checkEmail(inputs)
    case 'newPwd':
      return checkPassword(inputs.password, policy)
    case 'welcome':
    case 'pa':
    case 'picture':
      return undefined
  }
}
