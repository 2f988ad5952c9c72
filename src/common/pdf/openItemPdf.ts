import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import type { PdfItem, PdfKind } from './itemPdfKinds'

const ItemPdfSheet = lazyDialog(() => import('./ItemPdfSheet.vue'))

/** Asks how one post, article or appointment is to be printed, then downloads and opens it. */
export async function openItemPdf(kind: PdfKind, item: PdfItem): Promise<void> {
  await unlessDismissed(dialogs.open(ItemPdfSheet, { kind, item }))
}
