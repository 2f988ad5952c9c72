/**
 * Finds the pixel size of a picture from its leading bytes. The signature picks the reader, and a
 * reader that finds nothing leaves the default size.
 */
export interface ImageSize {
  width: number
  height: number
}

function jpegSize(bytes: Buffer): ImageSize | undefined {
  // Starts behind the two opening bytes and hops over segments. The length counts its own two
  // bytes but not the marker, so a length of 16 moves from 2 to 20.
  for (let at = 2; at + 9 <= bytes.length; at += 2 + bytes.readUInt16BE(at + 2)) {
    const isFrameHeader = [0xffc0, 0xffc1, 0xffc2].includes(bytes.readUInt16BE(at))
    if (isFrameHeader) return { height: bytes.readUInt16BE(at + 5), width: bytes.readUInt16BE(at + 7) }
  }
  return undefined
}

function svgSize(text: string): ImageSize | undefined {
  const [, width, height] = /<svg[^>]* width="(\d+)" height="(\d+)"/.exec(text) ?? []
  return width ? { width: Number(width), height: Number(height) } : undefined
}

/** Reads PNG, JPEG and our own drawings. Anything else passes for an ordinary photo. */
export function imageSize(bytes: Buffer): ImageSize {
  const head = bytes.toString('latin1', 0, 300)
  if (head.startsWith('\x89PNG') && bytes.length >= 24) {
    return { width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) }
  }
  return (head.startsWith('\xff\xd8') ? jpegSize(bytes) : svgSize(head)) ?? { width: 800, height: 600 }
}
