type Change = ['del' | 'ins' | 'same', piece: string]

/** Tags, words and blanks, so that a change never cuts a tag apart. */
const piecesOf = (html: string) => html.match(/<[^>]+>|[^<\s]+|\s+/g) ?? []

/** The shortest way from one list of pieces to the other. */
function changesBetween(before: string[], after: string[]): Change[] {
  const common = Array.from({ length: before.length + 1 }, () => new Uint16Array(after.length + 1))
  const at = (i: number, j: number) => common[i]?.[j] ?? 0
  for (let i = before.length - 1; i >= 0; i--) {
    for (let j = after.length - 1; j >= 0; j--) {
      const row = common[i]
      if (row) row[j] = before[i] === after[j] ? at(i + 1, j + 1) + 1 : Math.max(at(i + 1, j), at(i, j + 1))
    }
  }
  const changes: Change[] = []
  for (let i = 0, j = 0; i < before.length || j < after.length;) {
    const [old = '', fresh = ''] = [before[i], after[j]]
    if (i < before.length && j < after.length && old === fresh) {
      changes.push(['same', old])
      i++
      j++
    } else if (j >= after.length || (i < before.length && at(i + 1, j) >= at(i, j + 1))) {
      changes.push(['del', old])
      i++
    } else {
      changes.push(['ins', fresh])
      j++
    }
  }
  return changes
}

/** The later text, with what was taken out and put in marked as such. */
export function compareTexts(before: string, after: string): string {
  return changesBetween(piecesOf(before), piecesOf(after))
    .map(([kind, piece]) => {
      if (piece.startsWith('<')) return kind === 'del' ? '' : piece
      return kind === 'same' || !piece.trim() ? piece : `<${kind}>${piece}</${kind}>`
    })
    .join('')
    .replace(/<\/(ins|del)>(\s*)<\1>/g, '$2')
}
