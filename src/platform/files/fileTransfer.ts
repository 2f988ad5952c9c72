import type { DeviceFile } from './camera'
import { toWebAddress } from './fileSystem'
import { forSending } from './photoSize'

export function nameOf(file: DeviceFile): string {
  return typeof file === 'string' ? file.slice(file.lastIndexOf('/') + 1) : file.name
}

/**
 * A file of this device, ready to go into a multipart request. Files of the phone take that road too, read through
 * the bridge, because a transfer by the phone's own upload plugin cannot be aborted.
 */
export async function readForTransfer(file: DeviceFile, name = nameOf(file)): Promise<File> {
  const bytes = await (typeof file === 'string' ? readFromPhone(file) : forSending(file))
  const isDrawnAnew = typeof file !== 'string' && bytes.type !== file.type
  return new File([bytes], isDrawnAnew ? name.replace(/(\.\w+)?$/, '.jpg') : name, { type: bytes.type })
}

/** The phone has deleted the file, or the app may no longer read it. */
class UnreadableFile extends Error {
  override readonly name = 'UnreadableFile'
}

async function readFromPhone(address: string): Promise<Blob> {
  const response = await fetch(toWebAddress(address)).catch(() => undefined)
  if (!response?.ok) throw new UnreadableFile('The file could not be read')
  return response.blob()
}
