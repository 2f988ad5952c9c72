import lz from 'lz-string'

export const compression = {
  compress: (text: string): string => lz.compressToUTF16(text),
  decompress: (text: string): string => lz.decompressFromUTF16(text),
}
