import { computed } from 'vue'

/** Values of `public`: its recipients alone may read it, everyone may, or every member of the zub is a recipient. */
export const REACH = { hidden: 0, public: 1, everyone: 2 } as const

/** Whether all members stand in place of certain recipients. When that is taken back, the visibility is as it was. */
export function allMembers(
  form: { public: number },
  setVisibility = (value: number): void => void (form.public = value),
) {
  let before: number = REACH.public
  return computed({
    get: () => form.public === REACH.everyone,
    set(isOn) {
      if (isOn) before = form.public
      setVisibility(isOn ? REACH.everyone : before)
    },
  })
}
