/**
 * Builds a complete PDF by hand: it splits the lines into pages, writes the numbered objects, and
 * notes where each one starts for the closing table.
 */
export interface PdfLayout {
  fontSize: number
  isLandscape: boolean
}

const MARGIN = 50

/**
 * Characters outside Latin-1 become "?", so each character is one byte.
 */
const escaped = (line: string) => line.replace(/[^\x20-\xff]/g, '?').replace(/[\\()]/g, '\\$&')

/** A PDF of plain lines of text on A4 pages. */
export function pdf(lines: string[], { fontSize, isLandscape }: PdfLayout): Buffer {
  const [width, height] = isLandscape ? [842, 595] : [595, 842]
  const leading = fontSize * 1.5
  // Portrait at size 10 has a leading of 15, and 742 / 15 gives 49 lines.
  const perPage = Math.floor((height - 2 * MARGIN) / leading)
  const pages = Array.from({ length: Math.ceil(lines.length / perPage) || 1 }, (_, page) =>
    lines.slice(page * perPage, (page + 1) * perPage),
  )

  // Position decides the object number. After the three fixed ones, page 0 is object 4 with its
  // content in 5, and page 1 has 6 and 7.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${pages.map((_, page) => `${4 + 2 * page} 0 R`).join(' ')}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
    ...pages.flatMap((texts, page) => {
      const shown = texts.map((line) => `(${escaped(line)}) '`).join('\n')
      const stream = `BT /F ${fontSize} Tf ${leading} TL ${MARGIN} ${height - MARGIN} Td\n${shown}\nET`
      const resources = '/Resources << /Font << /F 3 0 R >> >>'
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${width} ${height}] ${resources} /Contents ${5 + 2 * page} 0 R >>`,
        `<< /Length ${stream.length} >>\nstream\n${stream}\nendstream`,
      ]
    }),
  ]

  let body = '%PDF-1.4\n'
  let table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`
  objects.forEach((object, index) => {
    // The table needs byte offsets, taken before the object is added. Each entry must be 20 bytes
    // long, hence the space before the line break.
    table += `${String(body.length).padStart(10, '0')} 00000 n \n`
    body += `${index + 1} 0 obj\n${object}\nendobj\n`
  })
  const trailer = `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${body.length}\n%%EOF\n`
  return Buffer.from(body + table + trailer, 'latin1')
}
