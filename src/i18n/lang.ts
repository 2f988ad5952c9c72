export type Replacements = Record<string, string | number> | string | number

function applyReplaces(text: string, replacements?: Replacements): string {
  if (replacements === undefined) return text
  const values = typeof replacements === 'object' ? replacements : { '@{}@': replacements }
  return Object.entries(values).reduce(
    (result, [name, value]) => result.replace(name, () => String(value)),
    text,
  )
}

export function t(text: string, _category: string, replacements?: Replacements): string {
  return applyReplaces(text, replacements)
}

export function tn(
  text: string,
  plural: string,
  count: number,
  _category: string,
  replacements?: Replacements,
): string {
  return applyReplaces(count === 1 ? text : plural, replacements)
}

/** Marks a text that is stored now and looked up later with `tKey`. */
export function mark<Text extends string>(text: Text, _category: string): Text {
  return text
}

/** Looks up a key that is only known at run time. */
export function tKey(key: string, _category: string, replacements?: Replacements): string {
  return applyReplaces(key, replacements)
}
