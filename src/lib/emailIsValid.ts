/**
 * Builds one anchored pattern from smaller ones, so the whole text must be an address.
 */
const WORD = String.raw`[^<>()[\]\\.,;:\s@"]+`
const LOCAL_PART = String.raw`${WORD}(?:\.${WORD})*|".+"`
const DOMAIN = String.raw`\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-zA-Z\d-]+\.)+[a-zA-Z]{2,}`
const ADDRESS = new RegExp(`^(?:${LOCAL_PART})@(?:${DOMAIN})$`)

export function emailIsValid(text: string): boolean {
  return ADDRESS.test(text)
}
