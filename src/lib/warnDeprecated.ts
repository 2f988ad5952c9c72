const warned = new Set<string>()

/** Tells developers, once in an app run, that an operation is on its way out. The server is not told. */
export function warnDeprecated(operation: string): void {
  if (warned.has(operation)) return
  warned.add(operation)
  console.warn(`${operation}() is deprecated and should not be used anymore!`)
}
