import lz from 'lz-string'

/** Rejects where no worker can be started, as when its script cannot be fetched. */
function compressInWorker(text: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const worker = new Worker(new URL('./compression.worker.ts', import.meta.url), { type: 'module' })
    worker.onmessage = ({ data }: MessageEvent<string>) => {
      worker.terminate()
      resolve(data)
    }
    worker.onerror = (event) => {
      event.preventDefault()
      worker.terminate()
      reject(new Error('The compression worker failed'))
    }
    worker.postMessage(text)
  })
}

export const compression = {
  compress: (text: string): string => lz.compressToUTF16(text),
  decompress: (text: string): string => lz.decompressFromUTF16(text),

  /** As `compress`, but off the main thread where that can be done. */
  compressAside: (text: string): Promise<string> =>
    compressInWorker(text).catch(() => compression.compress(text)),
}
