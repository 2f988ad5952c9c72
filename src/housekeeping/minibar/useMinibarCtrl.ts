import { computed, onScopeDispose, proxyRefs, ref, shallowReactive, shallowRef, watch } from 'vue'
import { useItemAction } from '@/common/item/useItemAction'
import { rights } from '@/core/rights/rights'
import { is_offline } from '@/core/session/connection'
import { t } from '@/i18n/lang'
import { isSame } from '@/lib/collections/keepSame'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { bookedAmong, chargesOf, updateConsumptionState } from './consumption'
import { minibarApi, type MinibarRecord } from './minibarApi'
import { askToCharge, askToEdit, askToReset, type ConsumptionAction } from './questions'

interface MinibarSubject {
  unitID: number
  /** "DD.MM.YYYY". */
  date: string
  /** Without it, a right in any zub counts. */
  zubID?: number
}

interface Charge {
  action: ConsumptionAction
  minibar: MinibarRecord
}

/** The minibars of one unit on one day. Its host calls `loadMinibars`. */
export function useMinibarCtrl({ unitID, date, zubID }: MinibarSubject) {
  const loaded = shallowRef<MinibarRecord[]>()
  /** Counts that were entered and not sent, by minibar and article. No load touches them. */
  const unsent = shallowReactive(new Map<number, Partial<Record<number, number>>>())
  /** The minibars whose consumption is known to be booked: by a stock change of the day, or sent from here. */
  const booked = shallowRef<ReadonlySet<number>>(new Set())
  const sent = shallowReactive(new Set<number>())
  /** Booked ones that are being corrected. */
  const reopened = shallowReactive(new Set<number>())
  const isLoading = ref(false)
  const failure = shallowRef<unknown>()
  let latest = 0
  let isWanted = false

  const may = (action: string) =>
    zubID ? rights.hasAccess(zubID, 'minibar', action) : rights.hasSomeAccess('minibar', action)
  const mayUse = computed(() => may('use'))
  const mayRead = computed(() => mayUse.value || may('read'))

  const minibarList = computed(() =>
    (loaded.value ?? []).map((minibar) => ({
      ...minibar,
      articles: minibar.articles.map((article) => ({
        ...article,
        used: unsent.get(minibar.ID)?.[article.ID] ?? article.used,
      })),
    })),
  )

  async function readMinibars(query: { date?: string }) {
    const { minibarList, minibarStockChanges } = await minibarApi.searchMinibar({ unitID, ...query })
    return {
      minibars: updateConsumptionState(minibarList, minibarStockChanges),
      bookedIDs: bookedAmong(minibarList, minibarStockChanges),
    }
  }

  async function loadMinibars(query: { date?: string } = { date }): Promise<void> {
    isWanted = true
    if (!mayRead.value) return
    const attempt = ++latest
    isLoading.value = true
    try {
      const { minibars, bookedIDs } = await readMinibars(query)
      if (attempt !== latest) return
      loaded.value = minibars
      booked.value = bookedIDs
      reopened.clear()
      failure.value = undefined
    } catch (reason) {
      if (attempt !== latest) return
      failure.value = reason
    }
    isLoading.value = false
  }

  // On a bad line the rights can come later than the screen.
  watch(mayRead, (isAllowed) => isAllowed && isWanted && loadMinibars())

  async function showCharged(minibar: MinibarRecord): Promise<void> {
    // What was booked stays on show even if it cannot be read back.
    loaded.value = loaded.value?.map((other) => (other.ID === minibar.ID ? minibar : other))
    // A count that was corrected while the answer was missing still has to be sent.
    const isCharged = (articleID: string, count?: number) =>
      minibar.articles.some(({ ID, used }) => ID === Number(articleID) && used === count)
    const corrected = Object.entries(unsent.get(minibar.ID) ?? {}).filter((entry) => !isCharged(...entry))
    if (corrected.length) unsent.set(minibar.ID, Object.fromEntries(corrected))
    else unsent.delete(minibar.ID)
    reopened.delete(minibar.ID)
    sent.add(minibar.ID)
    await loadMinibars()
  }

  const charging = useItemAction({
    isForm: true,
    ask: ({ action }: Charge) => askToCharge(action),
    send({ action, minibar }) {
      const charges = action === 'noConsumption' ? undefined : chargesOf(minibar)
      return minibarApi.debitMinibarStock({ unitID, minibarID: minibar.ID, charges })
    },
    async findOut({ minibar }) {
      const { minibars, bookedIDs } = await readMinibars({ date })
      const now = minibars.find(({ ID }) => ID === minibar.ID)
      return (now && bookedIDs.has(now.ID) && isSame(chargesOf(now), chargesOf(minibar))) || undefined
    },
    after: ({ minibar }) => showCharged(minibar),
  })

  const resetting = useItemAction({
    ask: (_: MinibarRecord) => askToReset(),
    send: ({ ID: minibarID, minibarTypeID: typeID }) =>
      minibarApi.resetMinibarStock({ minibarID, typeID, unitID }),
    after({ ID }) {
      unsent.delete(ID)
      sent.delete(ID)
      return loadMinibars({})
    },
  })

  useLossPreventer(() => ({
    isDirty: () => unsent.size > 0,
    hintText: t('Do you really want to leave without saving your minibar charges?', 'housekeeping'),
  }))
  onScopeDispose(() => latest++)

  return proxyRefs({
    minibarList,
    mayUse,
    isFirstLoad: computed(() => isLoading.value && !loaded.value),
    load: { isLoading, failure, isOffline: is_offline, reload: () => loadMinibars() },
    isBusy: computed(() => charging.isBusy || resetting.isBusy),
    /** Counts that wait to be sent keep their minibar open, also when the one beside it has been booked. */
    isTaken: ({ ID }: MinibarRecord) =>
      (booked.value.has(ID) || sent.has(ID)) && !reopened.has(ID) && !unsent.has(ID),
    /** A booked consumption that is corrected to nothing has to be sent as such: "none" alone would not take it back. */
    actionFor({ ID, articles }: MinibarRecord): ConsumptionAction {
      const before = loaded.value?.find((minibar) => minibar.ID === ID)?.articles ?? []
      return [...articles, ...before].some(({ used }) => used) ? 'submit' : 'noConsumption'
    },

    loadMinibars,
    onChargeChange({ ID }: MinibarRecord, articleID: number, count: number): void {
      unsent.set(ID, { ...unsent.get(ID), [articleID]: count })
    },
    confirmConsumption: (action: ConsumptionAction, minibar: MinibarRecord) =>
      charging.run({ action, minibar }),
    resetMinibar: resetting.run,
    async openOptionsMenu({ ID }: MinibarRecord): Promise<void> {
      if (await askToEdit()) reopened.add(ID)
    },
  })
}

export type MinibarCtrl = ReturnType<typeof useMinibarCtrl>
