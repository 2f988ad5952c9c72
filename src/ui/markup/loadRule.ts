/** Whether what a text shows may load by itself from an address. */
type LoadRule = (address: string) => boolean

let rule: LoadRule = () => true

/** The app knows its server, and says at the start which of its addresses texts may load. */
export function setLoadRule(given: LoadRule): void {
  rule = given
}

export const mayLoad = (address: string): boolean => rule(address)
