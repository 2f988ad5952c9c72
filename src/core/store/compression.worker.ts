/*
 * Compresses each text it receives and posts the result back.
 */
import lz from 'lz-string'

addEventListener('message', ({ data }: MessageEvent<string>) => postMessage(lz.compressToUTF16(data)))
