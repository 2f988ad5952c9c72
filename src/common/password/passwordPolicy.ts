/*
 * Works out the password policy that holds for a member, and checks a password and its
 * confirmation against it. Raw rules are filtered by group and merged, while a policy that is
 * merged already is only converted. Both ways lead to the same `Policy`, which the checker keeps,
 * so changed rules need a new call of `get`. The password generator uses the three character tests
 * as well.
 */
import { t } from '@/i18n/lang'
import { toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'

/** One rule of a zub's security settings. */
export interface PasswordRule {
  /** The rule applies to everybody, not only to `affectedGroups`. */
  generalSettings?: WireFlag
  affectedGroups?: WireNumber[]
  charCount?: WireNumber | null
  atLeastOneCapitalLetter?: WireFlag
  atLeastOneNumber?: WireFlag
  atLeastOneSpecialCharacter?: WireFlag
  expiresAfterDays?: WireNumber | null
}

/** The strictest of all the rules that apply to a member. */
export interface Policy {
  maxMinPswdLength: number
  pwdCapitalLetter: boolean
  pwdNumber: boolean
  pwdSpecialCharacter: boolean
  /**
   * In days, or false where no expiry is set.
   */
  minExpiration: number | false
}

/** The server may have merged the rules already. */
type WirePolicy = Partial<Record<keyof Policy, WireFlag>> & { maxMinPswdLength: WireNumber }
export type WireRules = WireList<PasswordRule> | WirePolicy

type Requirement = 'Confirm' | 'Length' | 'CapitalLetter' | 'Number' | 'SpecialCharacter'
/**
 * Has a key, such as `pwdLength$error`, for each requirement that is broken and none for the
 * others.
 */
export type PasswordErrors = Partial<Record<`pwd${Requirement}$error`, string>>

export interface PasswordChecker {
  getPolicy(): Policy
  /**
   * False when nothing is wrong, never an empty object, so the result can serve as a condition.
   */
  hasErrors(password: string, confirmation: string): PasswordErrors | false
}

export const passwordPolicy = {
  /** Takes a zub's rules with the member's groups, or a policy that the server has merged already. */
  get(source: WireRules, groupIDs: readonly number[] = []): PasswordChecker {
    const policy = isMerged(source) ? toPolicy(source) : merge(toList(source), groupIDs)
    return {
      getPolicy: () => policy,
      hasErrors: (password, confirmation) => check(policy, password, confirmation),
    }
  },
}

/**
 * The test for null has to come first, as `in` throws on null.
 */
const isMerged = (source: WireRules): source is WirePolicy => source !== null && 'maxMinPswdLength' in source

/**
 * An expiry of 0 becomes false here, just as `merge` gives false when no rule sets one.
 */
function toPolicy(wire: WirePolicy): Policy {
  return {
    maxMinPswdLength: toNumber(wire.maxMinPswdLength),
    pwdCapitalLetter: toFlag(wire.pwdCapitalLetter),
    pwdNumber: toFlag(wire.pwdNumber),
    pwdSpecialCharacter: toFlag(wire.pwdSpecialCharacter),
    minExpiration: toNumber(wire.minExpiration) || false,
  }
}

function merge(rules: PasswordRule[], groupIDs: readonly number[]): Policy {
  // Group IDs may come as text, so they are made numbers before the comparison: ['3'] applies to a
  // member of group 3. General rules apply even without groups.
  const applying = rules.filter(
    (rule) =>
      toFlag(rule.generalSettings) ||
      toList(rule.affectedGroups).some((id) => groupIDs.includes(toNumber(id))),
  )
  // Zero means no expiry and has to go before the minimum is taken, or it would win over 30 and
  // 90.
  const expirations = applying.map((rule) => toNumber(rule.expiresAfterDays)).filter((days) => days > 0)
  // A flag holds as soon as one applying rule sets it. If no rule applies, 8 characters are still
  // required, and nothing else.
  return {
    maxMinPswdLength: Math.max(8, ...applying.map((rule) => toNumber(rule.charCount))),
    pwdCapitalLetter: applying.some((rule) => toFlag(rule.atLeastOneCapitalLetter)),
    pwdNumber: applying.some((rule) => toFlag(rule.atLeastOneNumber)),
    pwdSpecialCharacter: applying.some((rule) => toFlag(rule.atLeastOneSpecialCharacter)),
    minExpiration: expirations.length > 0 && Math.min(...expirations),
  }
}

/**
 * Compares with the lower case in place of looking for A to Z, so that "Ä" counts, too.
 */
export const hasCapitalLetter = (password: string): boolean => password !== password.toLowerCase()
export const hasNumber = (password: string): boolean => /\d/.test(password)
/**
 * Spaces and hyphens do not count: "Lobby 2-east" has no special character, "Lobby_2-east" has
 * one. A letter beyond a to z, such as "ä", does count.
 */
export const hasSpecialCharacter = (password: string): boolean => /[^a-z\d -]/i.test(password)

function check(policy: Policy, password: string, confirmation: string): PasswordErrors | false {
  // An empty password gets this error alone, whatever the confirmation, and not one for each rule
  // it breaks.
  if (!password) return { pwdConfirm$error: t('Please insert a password', 'user') }

  const errors: PasswordErrors = {}
  if (password !== confirmation) errors.pwdConfirm$error = t('The passwords do not match.', 'user')
  // `length` counts UTF-16 units, so an emoji can count as two or more.
  if (password.length < policy.maxMinPswdLength) {
    errors.pwdLength$error = t('The Password needs at least %charCount characters.', 'user', {
      '%charCount': policy.maxMinPswdLength,
    })
  }
  if (policy.pwdCapitalLetter && !hasCapitalLetter(password)) {
    errors.pwdCapitalLetter$error = t('The Password needs at least one capital letter.', 'user')
  }
  if (policy.pwdNumber && !hasNumber(password)) {
    errors.pwdNumber$error = t('The Password needs at least one number.', 'user')
  }
  if (policy.pwdSpecialCharacter && !hasSpecialCharacter(password)) {
    errors.pwdSpecialCharacter$error = t('The Password needs at least one special character.', 'user')
  }
  return Object.keys(errors).length > 0 && errors
}
