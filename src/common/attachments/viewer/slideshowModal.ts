import { toRaw } from 'vue'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { toSlide, type SlideRecord } from './slide'
import SlideshowDialog from './SlideshowDialog.vue'

export const slideshowModal = {
  /** Shows pictures and videos on the whole screen, `active` first. `secure` signs their addresses. */
  open(records: readonly SlideRecord[], active?: SlideRecord, { secure = false } = {}): DialogHandle {
    const first = records.findIndex((record) => toRaw(record) === toRaw(active))
    const slides = records.map((record) => toSlide(record, secure))
    return dialogs.open(SlideshowDialog, { slides, first: Math.max(first, 0) })
  },
}
