/** Values by placeholder (`{ '%count': 3 }`), or the one value for the unnamed placeholder "@{}@". */
export type Replacements = Record<string, string | number> | string | number

const escapeForPattern = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')

/**
 * Fills each placeholder at its first occurrence. It takes one pass and tries longer names first, so a value is
 * never searched for placeholders and "%type" cannot take the beginning of "%typeName".
 */
export function applyReplaces(text: string, replacements?: Replacements): string {
  if (replacements === undefined) return text
  const values = new Map(
    Object.entries(typeof replacements === 'object' ? replacements : { '@{}@': replacements }),
  )
  const names = [...values.keys()].sort((a, b) => b.length - a.length)

  return text.replace(new RegExp(names.map(escapeForPattern).join('|'), 'g'), (name) => {
    const value = values.get(name) ?? name
    values.delete(name)
    return String(value)
  })
}
