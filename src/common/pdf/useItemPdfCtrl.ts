import { computed, proxyRefs, reactive, ref, watch } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { downloadFileToDevice } from '@/core/files/downloadFileToDevice'
import { t } from '@/i18n/lang'
import { itemPdfKinds, type PdfItem, type PdfKind } from './itemPdfKinds'
import { EMPTY_SLOT, slotChoices } from './slotChoices'
import { usePdfSettings } from './usePdfSettings'

export interface ItemPdfProps {
  kind: PdfKind
  item: PdfItem
  /** Prints with the usual options, whatever the zub's defaults say. */
  keepStart?: boolean
}

/** The parts of an item that the server may let the member leave out. One that it names otherwise has no switch. */
const partNames = (): Record<string, string> => ({
  description: t('Description', 'pdf'),
  text: t('Text', 'pdf'),
  pictures: t('Pictures', 'pdf'),
  attachements: t('Attachments', 'pdf'),
  tags: t('Tags', 'pdf'),
  recipients: t('Recipients', 'pdf'),
  likers: t('Likers', 'pdf'),
  poll: t('Poll', 'pdf'),
  comments: t('Comments', 'pdf'),
  includeDisclaimer: t('Disclaimer', 'pdf'),
})

export function useItemPdfCtrl({ kind, item, keepStart }: ItemPdfProps, onDone: () => void) {
  const { part, offset, start = {}, fixed, hasSlots = false, address } = itemPdfKinds[kind]
  const { pdfOption, defaults, fontSizes, size, isLoading, settings } = usePdfSettings<
    Record<string, unknown>
  >({
    ...{ zubID: item.zubID, part, offset, keepStart, start },
  })
  const showHtml = ref(false)
  const slots = reactive<Record<'header' | 'footer', string[]>>({ header: [], footer: [] })

  watch(defaults, (loaded) => {
    for (const place of ['header', 'footer'] as const) {
      const known = slotChoices(place).map(({ value }) => value)
      slots[place] = Object.values(loaded?.[place] ?? {}).map((content) =>
        known.includes(content) ? content : EMPTY_SLOT,
      )
    }
  })

  const switches = computed(() =>
    Object.entries(partNames()).flatMap(([name, label]) => {
      if (typeof pdfOption[name] !== 'boolean') return []
      const isForced =
        name === 'includeDisclaimer' &&
        Boolean(pdfOption.hasDisclaimer && !pdfOption.disclaimerEnableDisableByUser)
      return { name, label, isOn: pdfOption[name], isForced }
    }),
  )

  const { run: submit, isBusy } = useAction(async () => {
    const { pdfOption: options, header, footer } = settings()
    await downloadFileToDevice(address(item), {
      pdfOption: { ...options, ...fixed },
      ...(hasSlots ? { ...slots, taskID: item.taskID, dayID: item.dayID } : { header, footer }),
      ...(itemPdfKinds[kind].hasHtml && { showHtml: showHtml.value }),
    })
    onDone()
  })

  return proxyRefs({
    pdfOption,
    fontSizes,
    size,
    isLoading,
    showHtml,
    slots,
    switches,
    toggle: (name: string, isOn: boolean) => void (pdfOption[name] = isOn),
    submit,
    isBusy,
  })
}
