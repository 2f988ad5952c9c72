const isFilled = (value: unknown) => (typeof value === 'string' || Array.isArray(value)) && value.length > 0
const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/**
 * What the member has entered in `fields` so far, as opposed to what the `former` template has, and the next one leaves
 * open. The zub's default template may arrive after the member has begun: it gives way altogether, so for that `next` is
 * empty.
 */
export function ownInput<Form extends object>(
  fields: readonly (keyof Form)[],
  form: Form,
  former: Partial<Form>,
  next: Partial<Form>,
): Partial<Form> {
  const own: Partial<Form> = {}
  for (const name of fields) {
    if (isFilled(form[name]) && !isSame(form[name], former[name]) && !isFilled(next[name]))
      own[name] = form[name]
  }
  return own
}

export interface Addressed {
  public?: number
  recipientList?: readonly unknown[]
}

/** Values of `public`: everyone may read it, or every member of the zub is a recipient. */
const PUBLIC = 1
const EVERYONE = 2

/** For certain recipients or for everyone is one choice: where the member has made it, a template must not undo it. */
export function keepReach(form: Addressed, own: Addressed): void {
  if (own.public === EVERYONE) form.recipientList = []
  else if (own.recipientList?.length && form.public === EVERYONE) form.public = PUBLIC
}
