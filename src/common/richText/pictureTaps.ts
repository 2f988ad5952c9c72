import { t } from '@/i18n/lang'
import { slideshowModal } from '../attachments/viewer/slideshowModal'
import { originalOf } from './filters/images'
import { makeButton } from './pressable'

const NO_PICTURES = 'a img, [src*="emoticons/"], .videoWrapper img, .videoNotice, .datatable'

/** A tap on a picture opens all pictures of the text, each file once, at the tapped one. */
export function openPicturesOnTap(root: HTMLElement): void {
  const entries = new Map<string, { fileName: string; title: string }>()
  for (const image of root.querySelectorAll<HTMLImageElement>('img[src]:not([src=""])')) {
    if (image.matches(NO_PICTURES)) continue
    const fileName = originalOf(image.getAttribute('src') ?? '')
    const entry = entries.get(fileName) ?? { fileName, title: image.title }
    entries.set(fileName, entry)
    makeButton(image, image.alt || image.title || t('Picture', 'attachments'))
    image.addEventListener('click', () => slideshowModal.open([...entries.values()], entry))
  }
}
