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
