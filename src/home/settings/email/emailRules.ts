const areaKeys = new Map([
  ['Calendar', 'calendar2'],
  ['Tasks', 'task2'],
  ['Ideas', 'idea'],
  ['Polls', 'ideapoll'],
  ['Glitch', 'tmTool1Event'],
  ['Guest request', 'guest'],
])

/** The server's answers name an area in one way, and its requests expect another. */
export function areaKeyOf(name: string): string {
  return areaKeys.get(name) ?? name.toLowerCase()
}

/** The field that is wrong, if one is. An empty or unchanged address is no change. */
export function checkAddressChange(
  email: string,
  emailNew: string,
  confirm: string,
): 'emailNew' | 'emailConfirm' | undefined {
  if (!emailNew || emailNew === email) return undefined
  if (!/^[^@]+@[^.]+\../.test(emailNew)) return 'emailNew'
  return confirm === emailNew ? undefined : 'emailConfirm'
}
