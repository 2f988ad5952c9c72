/** Decoded, or as it stands where its escapes are malformed. */
export function decodeLeniently(piece: string): string {
  try {
    return decodeURIComponent(piece)
  } catch {
    return piece
  }
}

/** The host of an address and then its path pieces, decoded: "app://fwd/12" gives "fwd" and "12". */
export function addressPieces(address: string): string[] {
  return address.split('/').slice(2).map(decodeLeniently)
}
