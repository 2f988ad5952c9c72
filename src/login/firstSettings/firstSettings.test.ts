/*
 * Runs the plain functions behind the first-settings wizard on tables of cases: which steps an
 * answer of the server leads to, what is sent for the chosen gender, and which error holds the
 * member on a step. Each case starts from one shared answer and overrides only the fields it is
 * about, so neither a component nor a server is involved.
 */
import { describe, expect, it } from 'vitest'
import { passwordPolicy } from '@/common/password/passwordPolicy'
import type { ImportantSettings } from '../followUpApi'
import { initialInputs, toPayload, type Inputs } from './inputs'
import { checkStep, type StepError } from './stepChecks'
import { buildSteps, type Step } from './steps'

/**
 * The baseline asks for nothing: the gender is known, there is an image and no flag is set.
 * `homeZubId` is text, so the ordering case also relies on its conversion to a number.
 */
const settled: ImportantSettings = { userID: 5, homeZubId: '7', hasImage: true, gender: 'female' }
/**
 * Zub 7 is the home zub of `settled`, so this lock takes away the email step that `newPin` would
 * otherwise bring along.
 */
const lockedEmail = {
  7: { ID: 7, name: 'Home', userProfileRestrictions: { lockedProfileFields: { email: 1 } } },
}

describe('the steps', () => {
  it.each<[string, Partial<ImportantSettings>, string]>([
    ['nothing is asked', { acceptAbb: { 7: '0' } }, ''],
    ['only a password', { needNewPWD: true }, 'newPwd'],
    [
      'the home zub comes first',
      { newUser: 1, acceptAbb: { 3: 1, 7: 1, 9: 1 } },
      'welcome 7 3 9 emailSettings',
    ],
    ['a locked address', { requireNewPin: true, zubList: lockedEmail }, 'newPin'],
    [
      'a bare profile',
      { acceptPA: { 7: false }, gender: 'unknown', hasImage: false, needNewPWD: true },
      'pa gender picture emailSettings newPwd',
    ],
  ])('%s', (_name, asked, expected) => {
    const steps = buildSteps({ ...settled, ...asked })
    // A terms step shows up as its zub ID, so the joined text checks the order too.
    expect(steps.map((step) => (step.kind === 'abb' ? step.zubID : step.kind)).join(' ')).toBe(expected)
  })
})

it('leaves the chosen gender as it is unless the member was asked for it', () => {
  const inputs = initialInputs(settled)
  expect(toPayload(settled, inputs)).toMatchObject({ gender: 'female', chosenGender: undefined })
  expect(toPayload(settled, { ...inputs, chosenGender: 'diverse' })).toMatchObject({
    chosenGender: 'diverse',
  })
})

describe('the check of a step', () => {
  const twice = (email: string) => ({ email, repeat: email })
  // The confirmation equals the new password, so a mismatch cannot be what the policy refuses in
  // these rows.
  const password = (old: string, newPwd: string) => ({ password: { old, newPwd, confirm: newPwd } })

  it.each<[Exclude<Step['kind'], 'abb'>, Partial<Inputs>, StepError | undefined]>([
    ['newPin', { pin: { new1: '123', new2: '123' } }, 'newPinNotAccepted'],
    ['newPin', { pin: { new1: '1234', new2: '1235' } }, 'newPinNotAccepted'],
    ['newPin', { pin: { new1: '12a4', new2: '12a4' } }, 'newPinNotAccepted'],
    ['newPin', { pin: { new1: '0000', new2: '0000' } }, undefined],
    ['gender', { chosenGender: 'unknown' }, 'genderNotChosen'],
    ['emailSettings', { email: 'a@b.de' }, 'emailsNotMatched'],
    ['emailSettings', twice('a@b.DE'), 'emailsNotValid'],
    ['emailSettings', twice('Ann@Mail.hotel.de'), undefined],
    ['emailSettings', { hadNotificationSummary: true, subscribedNewsletter: true }, 'emailForSummary'],
    ['emailSettings', { subscribedNewsletter: true }, 'emailForNewsletter'],
    ['newPwd', password('old', 'seven77'), 'passwordPolicy'],
    ['newPwd', password('eight888', 'eight888'), 'notDifferentNew'],
  ])('%s with %j gives %s', (kind, entered, expected) => {
    // An entry replaces a whole top-level field of the initial inputs. `settled` has no address,
    // which the summary and newsletter rows build on.
    expect(checkStep({ kind }, { ...initialInputs(settled), ...entered }, passwordPolicy.get([]))).toBe(
      expected,
    )
  })
})
