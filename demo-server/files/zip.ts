/*
 * Builds a ZIP archive in memory. Each entry is written as header, name and content, and is listed
 * again in the directory that follows all entries, with the offset where it starts.
 */
import { crc32 } from 'node:zlib'

/** Little-endian fields, each as its size in bytes and its value. */
function pack(...fields: [size: 2 | 4, value: number][]): Buffer {
  return Buffer.concat(
    fields.map(([size, value]) => {
      const bytes = Buffer.alloc(size)
      bytes.writeUIntLE(value, 0, size)
      return bytes
    }),
  )
}

const VERSION = 20
const UTF8_NAMES = 0x800
/**
 * Month 1 shifted by five bits plus day 1, in ZIP's date format: 1 January 1980.
 */
const FIRST_DAY = 0x21

/** A ZIP archive whose entries are stored without compression. */
export function zip(entries: { name: string; content: Buffer }[]): Buffer {
  const bodies: Buffer[] = []
  const listing: Buffer[] = []
  let offset = 0

  for (const { name, content } of entries) {
    const nameBytes = Buffer.from(name)
    // These 26 bytes are the same in the entry's header and in the directory.
    const facts = Buffer.concat([
      pack([2, VERSION], [2, UTF8_NAMES], [2, 0], [2, 0], [2, FIRST_DAY], [4, crc32(content)]),
      pack([4, content.length], [4, content.length], [2, nameBytes.length], [2, 0]),
    ])
    const body = Buffer.concat([pack([4, 0x04034b50]), facts, nameBytes, content])
    // Must run before offset grows. A 5-byte name with 10 bytes of content takes 30 + 5 + 10, so
    // the second entry starts at 45.
    listing.push(pack([4, 0x02014b50], [2, VERSION]), facts, Buffer.alloc(10), pack([4, offset]), nameBytes)
    bodies.push(body)
    offset += body.length
  }

  const directory = Buffer.concat(listing)
  const count = entries.length
  const end = pack(
    [4, 0x06054b50],
    [4, 0],
    [2, count],
    [2, count],
    [4, directory.length],
    [4, offset],
    [2, 0],
  )
  return Buffer.concat([...bodies, directory, end])
}
