import { absent, hasPlugin } from '../bridge'

interface FileViewerPort {
  isAvailable: boolean
  /** Shows the document at a web address in the phone's viewer. */
  openDocument(url: string): Promise<void>
  /** Plays the video at a web address in the phone's full-screen player. */
  playVideo(url: string): Promise<void>
}

const load = () => import('@capacitor/file-viewer')

const phone: FileViewerPort = {
  isAvailable: true,
  openDocument: async (url) => (await load()).FileViewer.openDocumentFromUrl({ url }),
  playVideo: async (url) => (await load()).FileViewer.previewMediaContentFromUrl({ url }),
}

const browser: FileViewerPort = {
  isAvailable: false,
  openDocument: () => absent('document viewer'),
  playVideo: () => absent('video player'),
}

export const fileViewer = hasPlugin('FileViewer') ? phone : browser
