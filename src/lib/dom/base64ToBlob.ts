/** Throws when the text is not Base64. */
export function base64ToBlob(text: string, type: string): Blob {
  return new Blob([Uint8Array.from(atob(text), (character) => character.charCodeAt(0))], { type })
}
