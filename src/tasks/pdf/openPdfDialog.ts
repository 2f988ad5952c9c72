import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { PdfSubject } from './pdfOptions'
import PdfSheet from './PdfSheet.vue'

/** Asks for the PDF's options, then downloads and opens it. */
export async function openPdfDialog(subject: PdfSubject): Promise<void> {
  await unlessDismissed(dialogs.open(PdfSheet, { subject }))
}
