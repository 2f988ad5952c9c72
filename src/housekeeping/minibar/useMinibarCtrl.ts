import { computed, onScopeDispose, proxyRefs, ref, shallowReactive, shallowRef } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { useAction } from '@/core/errors/useAction'
import { rights } from '@/core/rights/rights'
import { t } from '@/i18n/lang'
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
  const hasFailed = ref(false)
  let latest = 0

  const may = (action: string) =>
    zubID ? rights.hasAccess(zubID, 'minibar', action) : rights.hasSomeAccess('minibar', action)
  const mayUse = computed(() => may('use'))

  const minibarList = computed(() =>
    (loaded.value ?? []).map((minibar) => ({
      ...minibar,
      articles: minibar.articles.map((article) => ({
        ...article,
        used: unsent.get(minibar.ID)?.[article.ID] ?? article.used,
      })),
    })),
  )

  async function loadMinibars(query: { date?: string } = { date }): Promise<void> {
    if (!may('use') && !may('read')) return
    const attempt = ++latest
    isLoading.value = true
    try {
      const { minibarList, minibarStockChanges } = await minibarApi.searchMinibar({ unitID, ...query })
      if (attempt !== latest) return
      loaded.value = updateConsumptionState(minibarList, minibarStockChanges)
      booked.value = bookedAmong(minibarList, minibarStockChanges)
      reopened.clear()
      hasFailed.value = false
    } catch (failure) {
      if (attempt !== latest) return
      hasFailed.value = true
      errorHandler.errorMessage(failure)
    }
    isLoading.value = false
  }

  async function chargeMinibar(action: ConsumptionAction, minibar: MinibarRecord): Promise<void> {
    const charges = action === 'noConsumption' ? undefined : chargesOf(minibar)
    await minibarApi.debitMinibarStock({ unitID, minibarID: minibar.ID, charges })
    // What was booked stays on show even if it cannot be read back.
    loaded.value = loaded.value?.map((other) => (other.ID === minibar.ID ? minibar : other))
    unsent.delete(minibar.ID)
    reopened.delete(minibar.ID)
    sent.add(minibar.ID)
    await loadMinibars()
  }

  const confirmConsumption = useAction(async (action: ConsumptionAction, minibar: MinibarRecord) => {
    if (await askToCharge(action)) await chargeMinibar(action, minibar)
  })

  const resetMinibar = useAction(async ({ ID: minibarID, minibarTypeID: typeID }: MinibarRecord) => {
    if (!(await askToReset())) return
    await minibarApi.resetMinibarStock({ minibarID, typeID, unitID })
    unsent.delete(minibarID)
    sent.delete(minibarID)
    await loadMinibars({})
  })

  useLossPreventer(() => ({
    isDirty: () => unsent.size > 0,
    hintText: t('Do you really want to leave without saving your minibar charges?', 'housekeeping'),
  }))
  onScopeDispose(() => latest++)

  return proxyRefs({
    minibarList,
    mayUse,
    isLoading,
    isFirstLoad: computed(() => isLoading.value && !loaded.value),
    hasFailed,
    isBusy: computed(() => confirmConsumption.isBusy.value || resetMinibar.isBusy.value),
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
    confirmConsumption: confirmConsumption.run,
    resetMinibar: resetMinibar.run,
    async openOptionsMenu({ ID }: MinibarRecord): Promise<void> {
      if (await askToEdit()) reopened.add(ID)
    },
  })
}

export type MinibarCtrl = ReturnType<typeof useMinibarCtrl>
