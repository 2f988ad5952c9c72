import type { DeviceFile } from './camera'
import { toWebAddress } from './fileSystem'

export interface Upload {
  url: string
  file: DeviceFile
  /** Defaults to the file's own name, or the last part of its address. */
  fileName?: string
  fields: Record<string, string>
  headers: Record<string, string>
  onProgress?: (loaded: number, total: number) => void
  signal?: AbortSignal
}

export interface UploadAnswer {
  /** -1 when the network failed or the transfer was aborted. */
  status: number
  body: string
}

export function nameOf(file: DeviceFile): string {
  return typeof file === 'string' ? file.slice(file.lastIndexOf('/') + 1) : file.name
}

async function read(file: DeviceFile): Promise<Blob> {
  if (typeof file !== 'string') return file
  const response = await fetch(toWebAddress(file))
  if (!response.ok) throw new Error('The file could not be read')
  return response.blob()
}

/**
 * Sends a file as the form field "file". A file of the phone is read through the bridge and sent by the web
 * view too, because a transfer by the phone's own upload plugin cannot be aborted.
 */
export const fileTransfer = {
  /** Resolves with whatever the server answered; rejects only when the file cannot be read. */
  async upload({ url, file, fileName, fields, headers, onProgress, signal }: Upload): Promise<UploadAnswer> {
    const form = new FormData()
    for (const [name, value] of Object.entries(fields)) form.append(name, value)
    form.append('file', await read(file), fileName ?? nameOf(file))
    if (signal?.aborted) return { status: -1, body: '' }

    return new Promise((resolve) => {
      const request = new XMLHttpRequest()
      request.open('POST', url)
      for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
      request.upload.onprogress = ({ loaded, total }) => onProgress?.(loaded, total)
      request.onloadend = () => resolve({ status: request.status || -1, body: request.responseText })
      signal?.addEventListener('abort', () => request.abort())
      request.send(form)
    })
  },
}
