/*
 * Holds the state of the dialog that prints one item, and sends the request for its PDF. The
 * defaults are loaded first; a watcher then fills the slots from them, while the switches follow
 * from the options. `submit` gathers options, font size and slots as they stand at that moment,
 * downloads the file and then calls `onDone`. What differs between the kinds comes from
 * `itemPdfKinds`.
 */
import { computed, proxyRefs, reactive, ref, watch } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { downloadFileToDevice } from '@/core/files/downloadFileToDevice'
import { t } from '@/i18n/lang'
import { itemPdfKinds, type PdfItem, type PdfKind } from './itemPdfKinds'
import { chosenSlots, shownSlots } from './slotChoices'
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
  const { part, offset, start = {}, fixed, sendsSlotLists = false, address } = itemPdfKinds[kind]
  const { pdfOption, defaults, fontSizes, size, isLoading, settings } = usePdfSettings<
    Record<string, unknown>
  >({
    zubID: item.zubID,
    part,
    offset,
    keepStart,
    start,
  })
  const showHtml = ref(false)
  /** What the member sees in each slot of the page's header and footer, by the slot's name. */
  const slots = reactive<Record<'header' | 'footer', Record<string, string>>>({ header: {}, footer: {} })

  // Does not run if the defaults fail to load. The slots then stay empty, and so do the header and
  // footer that are sent.
  watch(defaults, (loaded) => {
    for (const place of ['header', 'footer'] as const) slots[place] = shownSlots(place, loaded?.[place])
  })

  const switches = computed(() =>
    Object.entries(partNames()).flatMap(([name, label]) => {
      // A part that the options lack, or hold as something other than a boolean, gets no switch.
      if (typeof pdfOption[name] !== 'boolean') return []
      // Forced only where there is a disclaimer and the options do not leave the choice to the
      // member.
      const isForced =
        name === 'includeDisclaimer' &&
        Boolean(pdfOption.hasDisclaimer && !pdfOption.disclaimerEnableDisableByUser)
      return { name, label, isOn: pdfOption[name], isForced }
    }),
  )

  const { run: submit, isBusy } = useAction(async () => {
    const page = settings()
    // For stored slots of { a: 'logo', b: '' } that nobody has changed, the list is ['logo',
    // '...'], while the map goes back as it was.
    const contentsOf = (place: 'header' | 'footer') =>
      sendsSlotLists ? Object.values(slots[place]) : chosenSlots(place, page[place], slots[place])
    // `fixed` is spread last so that it wins over defaults and switches: an article goes out with
    // `version` true in any case.
    await downloadFileToDevice(address(item), {
      pdfOption: { ...page.pdfOption, ...fixed },
      header: contentsOf('header'),
      footer: contentsOf('footer'),
      ...(kind === 'calendar' && { taskID: item.taskID, dayID: item.dayID }),
      ...(itemPdfKinds[kind].hasHtml && { showHtml: showHtml.value }),
    })
    // Not reached when the download throws.
    onDone()
  })

  // Callers read the refs without `.value`, but have to keep the object whole: destructuring it
  // would take out plain values that no longer change.
  return proxyRefs({
    pdfOption,
    fontSizes,
    size,
    isLoading,
    showHtml,
    slots,
    switches,
    // Writes to the reactive options, from which `switches` is worked out anew and `submit` takes
    // its copy.
    toggle: (name: string, isOn: boolean) => void (pdfOption[name] = isOn),
    submit,
    isBusy,
  })
}
