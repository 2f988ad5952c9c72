import { computed, ref, toRaw } from 'vue'
import { user } from '@/core/session/user'
import { toNumber } from '@/lib/wire'
import { fieldWalk, type TranslatedExtras } from './fieldWalk'
import { translate, type Translatable, type TranslationSubject } from './translationApi'

export type TranslationProps = TranslationSubject & TranslatedExtras

/** Kept by record, not by button: a list may drop a row and draw it again while it is translated. */
const undoOf = new WeakMap<Translatable, () => void>()

/** Swaps the texts of a record for their translation and back, in place. */
export function useTranslation(props: TranslationProps) {
  const record = computed(() => (props.itemType === 'comment' && props.comment) || props.item)
  const isTranslated = computed(() => record.value.textTranslated ?? false)
  const isBusy = ref(false)
  let stored: { source: string; translation: string[] } | undefined

  const isOffered = computed<boolean>((wasOffered = false) => {
    const zubID = toNumber(props.item.zubID)
    if (props.isHelpZub) return true
    return zubID ? user.hasProduct('automatedTranslation', zubID) : wasOffered
  })

  function walk() {
    const slots = fieldWalk(record.value, props.itemType, props)
    const texts = slots.map(({ text }) => text)
    return { slots, texts, source: JSON.stringify(texts) }
  }

  /** False when there is no translation of the texts as they stand now. */
  function showStored(): boolean {
    const { slots, source } = walk()
    if (stored?.source !== source) return false
    const { translation } = stored
    slots.forEach((slot, index) => slot.write(translation[index] ?? slot.text))
    undoOf.set(toRaw(record.value), () => {
      // A text that was edited in the meantime is newer than its original.
      for (const slot of slots.filter((slot, index) => slot.read() === translation[index]))
        slot.write(slot.text)
    })
    record.value.textTranslated = true
    return true
  }

  async function toggle(): Promise<void> {
    if (isTranslated.value) {
      undoOf.get(toRaw(record.value))?.()
      record.value.textTranslated = false
      return
    }
    if (isBusy.value || showStored()) return

    const { texts, source } = walk()
    isBusy.value = true
    try {
      stored = { source, translation: await translate(props, texts) }
      showStored()
    } catch {
      // The original stays on screen, and the next tap asks again.
    } finally {
      isBusy.value = false
    }
  }

  return { isOffered, isTranslated, isBusy, toggle }
}
