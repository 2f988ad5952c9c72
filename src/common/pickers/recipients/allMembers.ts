import { computed } from 'vue'
import type { FormInput, InputOptions } from '../../form/formInput'

/** Values of `public`: its recipients alone may read it, everyone may, or every member of the zub is a recipient. */
const REACH = { hidden: 0, public: 1, everyone: 2 } as const

/** Whether the form came with an entry that only its recipients may read. Nobody opens that by the way. */
export const isGivenAsHidden = (input: Pick<FormInput, 'before'>): boolean =>
  input.before('public') === REACH.hidden

/**
 * Whether all members stand in place of certain recipients. When that is taken back, the visibility is as it was, unless the form has
 * been closed since.
 */
export function allMembers(
  form: { public: number },
  isHidden: () => boolean,
  setVisibility = (value: number): void => void (form.public = value),
) {
  let before = { visibility: REACH.public as number, isHidden: false }
  return computed({
    get: () => form.public === REACH.everyone,
    set(isOn) {
      if (isOn) before = { visibility: form.public, isHidden: isHidden() }
      const otherwise = isHidden() && !before.isHidden ? REACH.hidden : before.visibility
      setVisibility(isOn ? REACH.everyone : otherwise)
    },
  })
}

/**
 * For a form that has been filled around its member's entries: whoever has chosen recipients does not write to everybody, and
 * what they have hidden stays so.
 */
export const settleReach =
  (form: { public: number; recipientList: readonly unknown[] }): InputOptions['settle'] =>
  (former, { entered, lasting }) => {
    const isOpened = form.public === REACH.everyone && former.public !== REACH.everyone
    if (entered.has('public') && former.public === REACH.hidden) form.public = REACH.hidden
    else if (isOpened && lasting.has('recipientList') && form.recipientList.length) form.public = REACH.public
  }
