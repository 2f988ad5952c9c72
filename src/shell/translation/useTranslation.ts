import { computed, proxyRefs, ref, shallowRef, watch } from 'vue'
import { user } from '@/core/session/user'
import { mapTexts, type ItemTexts } from './itemTexts'
import { translate, type TranslatableItem } from './translationApi'

interface TranslationOptions<Item> {
  item: () => Item | undefined
  /** What the server knows the item as. */
  itemType: string
  /** Every member may read it, whatever their zubs. */
  isHelpZub?: () => boolean
  /** Texts on the screen that are not the item's own. It shows them through `of`. */
  more?: () => string[]
}

/** What the button needs. */
export type Translation = Pick<
  ReturnType<typeof useTranslation>,
  'isOffered' | 'isTranslated' | 'isBusy' | 'toggle'
>

/**
 * An item in the reader's language. `shown` is only for display: forms, dialogs and requests get the item itself, so that
 * nobody saves a translation. Texts that arrive or change later are translated as well.
 */
export function useTranslation<Item extends TranslatableItem & ItemTexts>(options: TranslationOptions<Item>) {
  const { item, itemType, isHelpZub = () => false, more = () => [] } = options
  /** By the original text. */
  const words = shallowRef<ReadonlyMap<string, string>>(new Map())
  const isTranslated = ref(false)
  const isBusy = ref(false)

  const texts = computed(() => {
    const found: string[] = []
    const current = item()
    if (current) mapTexts(current, (text) => (found.push(text), text))
    return [...found, ...more()]
  })
  const of = (text: string): string => (isTranslated.value && words.value.get(text)) || text

  async function translateAll(): Promise<void> {
    const current = item()
    const asked = texts.value
    if (!current || asked.every((text) => words.value.has(text))) return
    const answers = await translate({ item: current, itemType, isHelpZub: isHelpZub() }, asked)
    words.value = new Map(asked.map((text, index) => [text, answers[index] ?? text]))
    await translateAll()
  }

  async function toggle(): Promise<void> {
    if (isBusy.value) return
    if (isTranslated.value) {
      isTranslated.value = false
      return
    }
    isBusy.value = true
    try {
      await translateAll()
      isTranslated.value = true
    } catch {
      // The original stays on screen, and the next tap asks again.
    } finally {
      isBusy.value = false
    }
  }

  watch(
    () => isTranslated.value && texts.value,
    // What cannot be translated stays as it is.
    (shown) => shown && void translateAll().catch(() => undefined),
  )

  return proxyRefs({
    isOffered: computed(
      () => isHelpZub() || user.hasProduct('automatedTranslation', Number(item()?.zubID ?? 0)),
    ),
    isTranslated,
    isBusy,
    toggle,
    shown: computed(() => {
      const current = item()
      return current && isTranslated.value ? mapTexts(current, of) : current
    }),
    of,
  })
}
