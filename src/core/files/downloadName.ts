function sentName(disposition: string): string {
  const value = /;.*?filename\*?=(?:[\w-]*'[\w-]*')?([^;]*)/i.exec(disposition)?.[1] ?? ''
  try {
    return decodeURI(value.replace(/['"]/g, '').trim())
  } catch {
    return ''
  }
}

/** The name under which a download is saved. It is one path segment, whatever the Content-Disposition says. */
export function downloadName(disposition: string | null | undefined): string {
  const name = sentName(disposition ?? '').replace(/^.*[/\\]/s, '')
  return ['', '.', '..'].includes(name) ? `quivora_${Date.now()}.txt` : name
}
