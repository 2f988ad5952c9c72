import { computed, reactive, ref, shallowRef } from 'vue'
import { ajax } from '@/core/http/ajax'
import { mark, tKey } from '@/i18n/lang'
import { isRecord, toNumber, type WireNumber } from '@/lib/wire'

/** What a zub's PDFs look like unless the member decides otherwise: also one map of switches for each kind of PDF. */
export interface PdfDefaults {
  fontSize?: WireNumber
  /** By slot, such as "left": what stands there. */
  header?: Record<string, string>
  footer?: Record<string, string>
  [part: string]: unknown
}

const SIZES = [
  [mark('Big', 'pdf'), 1.5],
  [mark('Normal', 'pdf'), 0],
  [mark('Small', 'pdf'), -1.5],
] as const
const NORMAL = 1

const fontSizesOf = (base: number, offset: number) =>
  SIZES.map(([name, more]) => ({ name: tKey(name, 'pdf'), point: base + offset + more }))

const TEXTS = ['format', 'disclaimerText']
const PICTURES_PER_ROW = 2

/** Texts stay as they are, and the pictures in a row are counted. All else is a switch. */
function optionOf(name: string, value: unknown): unknown {
  if (name === 'picturesPerRow') return toNumber(value) || PICTURES_PER_ROW
  return TEXTS.includes(name) ? value : toNumber(value) > 0
}

function optionsOf(part: unknown): Record<string, unknown> {
  const options = Object.entries(isRecord(part) ? part : {}).flatMap(([name, value]) =>
    isRecord(value) ? Object.entries(value) : [[name, optionOf(name, value)] as const],
  )
  return Object.fromEntries(options)
}

interface PdfSettingsConfig<Options extends object> {
  zubID: number | undefined
  /** The kind's own part of the defaults, such as "news". */
  part: string
  /** How many points "Normal" lies above the zub's base font size. */
  offset?: number
  /** The options that a PDF of this kind starts with. */
  start: Options
  /** Keeps `start` whatever the zub's defaults say. */
  keepStart?: boolean
}

/** The settings of a PDF, with the zub's defaults. Every dialog that makes one holds its options here. */
export function usePdfSettings<Options extends object>({
  zubID,
  part,
  offset = 2,
  start,
  keepStart,
}: PdfSettingsConfig<Options>) {
  const pdfOption = reactive({ picturesPerRow: PICTURES_PER_ROW, format: 'portrait', ...start })
  const defaults = shallowRef<PdfDefaults>()
  const fontSizes = computed(() =>
    defaults.value ? fontSizesOf(toNumber(defaults.value.fontSize), offset) : [],
  )
  /** An index of `fontSizes`. */
  const size = ref(NORMAL)
  const isLoading = ref(true)

  ajax<{ pdfOption?: PdfDefaults } | null>('pdf/getDefaultPDFSettings')
    .post({ zubID })
    .then((answer) => {
      defaults.value = answer?.pdfOption
      if (!keepStart) Object.assign(pdfOption, optionsOf(defaults.value?.[part]))
    })
    // The start options serve as well, and the server then picks the font size.
    .catch(() => undefined)
    .finally(() => (isLoading.value = false))

  return {
    pdfOption,
    defaults,
    fontSizes,
    size,
    isLoading,
    /** What every request for a PDF sends. */
    settings: () => ({
      pdfOption: { ...pdfOption, fontSize: fontSizes.value[size.value] },
      header: defaults.value?.header ?? {},
      footer: defaults.value?.footer ?? {},
    }),
  }
}
