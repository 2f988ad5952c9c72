import { Capacitor } from '@capacitor/core'
import { hasPlugin } from '../bridge'

interface FileSystemPort {
  /** Whether the phone's file system is there. Without it the browser's own downloads stand in. */
  isAvailable: boolean
  /** Puts the bytes into the downloads folder and shows them. False if they are saved, but no app could open them. */
  saveAndOpen(name: string, bytes: Blob): Promise<boolean>
}

/** An address under which the web view can show or fetch a file of the phone. */
export function toWebAddress(fileAddress: string): string {
  return Capacitor.convertFileSrc(fileAddress)
}

function toBase64(bytes: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () =>
      resolve(typeof reader.result === 'string' ? (reader.result.split(';base64,')[1] ?? '') : '')
    reader.onerror = () => reject(new Error('The file could not be read', { cause: reader.error }))
    reader.readAsDataURL(bytes)
  })
}

const phone: FileSystemPort = {
  isAvailable: true,
  async saveAndOpen(name, bytes) {
    const [{ Filesystem, Directory }, { FileOpener }, data] = await Promise.all([
      import('@capacitor/filesystem'),
      import('@capawesome-team/capacitor-file-opener'),
      toBase64(bytes),
    ])
    const directory = Capacitor.getPlatform() === 'ios' ? Directory.Documents : Directory.External
    const { uri } = await Filesystem.writeFile({
      path: `downloads/${name}`,
      directory,
      data,
      recursive: true,
    }).catch((error: unknown) => {
      console.error('Error writing to file', error)
      throw error
    })
    // The opener finds no app for a type with parameters, such as "text/csv;charset=utf-8".
    const mimeType = bytes.type.replace(/;.*/, '') || 'text/plain'
    return FileOpener.openFile({ path: uri, mimeType }).then(
      () => true,
      (error: unknown) => {
        console.error('Error opening file', error)
        return false
      },
    )
  },
}

const browser: FileSystemPort = {
  isAvailable: false,
  saveAndOpen(name, bytes) {
    const href = URL.createObjectURL(bytes)
    Object.assign(document.createElement('a'), { href, download: name, target: '_blank' }).click()
    // The browser needs the address only until its download has started.
    setTimeout(() => URL.revokeObjectURL(href), 60_000)
    return Promise.resolve(true)
  },
}

export const fileSystem = hasPlugin('Filesystem') ? phone : browser
