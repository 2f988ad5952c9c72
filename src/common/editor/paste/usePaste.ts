/*
 * Decides what a paste brings, files, markup or plain text, and puts it into the editor. Markup is
 * cleaned and sanitized, then its linked and its embedded pictures become attachments, and only
 * then is it inserted. Because uploads take time, the upload API is noted at the start and
 * compared with the current one before anything is written.
 */
import { computed, ref } from 'vue'
import { t } from '@/i18n/lang'
import { editHtml } from '@/ui/markup/inert'
import { sanitizeHtml } from '@/ui/markup/sanitize'
import { toast } from '@/ui/toast/toast'
import { getHtmlOfAttachement } from '../../uploads/attachmentHtml'
import type { UploadApi } from '../../uploads/uploads'
import { linesToHtml } from '../content'
import { processMsoPaste, processPaste } from './cleaning'
import { createEmbeddedImageStep } from './embeddedImages'
import { handlePasteHtmlImages } from './linkedFiles'

interface PasteTarget {
  uploadApi: () => UploadApi | undefined
  isPlain: () => boolean
  /** False where pasted pictures become attachments but stay out of the text. */
  showsImages: () => boolean
  insertHtml: (html: string) => void
}

const withoutImages = (html: string) =>
  editHtml(html, (body) => body.querySelectorAll('img').forEach((image) => image.remove()))

export function usePaste(target: PasteTarget) {
  const uploadEmbeddedImages = createEmbeddedImageStep()
  // A count and not a flag, since a second paste can begin before the first has ended.
  const running = ref(0)

  /** A form that has started afresh meanwhile has other uploads, and the late paste is not part of it. */
  const isOutdated = (uploadApi?: UploadApi) => uploadApi !== undefined && uploadApi !== target.uploadApi()

  async function pasteHtml(pasted: string, uploadApi?: UploadApi): Promise<void> {
    running.value++
    try {
      // Sanitizing comes last of the three, so it also covers what the cleaning has built. The
      // office step comes first because it needs the page's style rules.
      const cleaned = sanitizeHtml(processPaste(processMsoPaste(pasted)))
      const html = await uploadEmbeddedImages(await handlePasteHtmlImages(cleaned, uploadApi), uploadApi)
      // Pictures are taken out only here, after they have been uploaded.
      if (!isOutdated(uploadApi)) target.insertHtml(target.showsImages() ? html : withoutImages(html))
    } catch {
      // When the upload of embedded pictures fails, the words of the paste are not inserted
      // either.
      toast.error(t('The pasted pictures could not be uploaded. Please try again.', 'attachments'))
    } finally {
      running.value--
    }
  }

  /** A failed upload shows among the form's attachments, where it can be tried again. */
  async function addFiles(files: Iterable<File>): Promise<void> {
    const uploadApi = target.uploadApi()
    running.value++
    const records = await uploadApi?.onFileSelect(files)
    running.value--
    if (isOutdated(uploadApi)) return
    if (records?.length && target.showsImages()) target.insertHtml(records.map(getHtmlOfAttachement).join(''))
  }

  function onPaste(event: ClipboardEvent): void {
    const clipboard = event.clipboardData
    if (!clipboard || clipboard.types[0]?.toLowerCase() === 'apple web archive pasteboard type') return

    // Files win over markup when the clipboard holds both.
    if (clipboard.types.includes('Files')) {
      if (!clipboard.files.length || !target.uploadApi()) return
      event.stopPropagation()
      void addFiles(clipboard.files)
    } else if (clipboard.types.includes('text/html') && !target.isPlain()) {
      const uploadApi = target.uploadApi()
      const paste = () => pasteHtml(clipboard.getData('text/html'), uploadApi)
      // Marks the uploads as not ready for as long as the paste runs, so that a save can wait for
      // it.
      void (uploadApi ? uploadApi.whileUnready(paste) : paste())
    } else if (clipboard.types.includes('text/plain')) {
      target.insertHtml(linesToHtml(clipboard.getData('text/plain')))
    } else return
    // Reached only when a branch took the paste. The early returns leave it to the browser.
    event.preventDefault()
  }

  return { onPaste, addFiles, isBusy: computed(() => running.value > 0) }
}
