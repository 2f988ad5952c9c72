import { computed, proxyRefs, ref, shallowReactive, watch } from 'vue'
import { createFormInput } from '@/common/form/formInput'
import { putAside, readAddress } from '@/common/form/keptForms'
import { forgetLeft, leftForms, type LeftForm } from '@/common/form/leftForms'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useKeptInput } from '@/common/form/useKeptInput'
import { today } from '@/common/housekeeping/day'
import { useActionFailure, useItemAction } from '@/common/item/useItemAction'
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { missing, there } from '@/core/errors/outcome'
import { useLoadOnce } from '@/core/http/useLoad'
import { rights } from '@/core/rights/rights'
import { t } from '@/i18n/lang'
import { isSame } from '@/lib/collections/keepSame'
import { within } from '@/lib/within'
import { whenItemGoes } from '@/shell/detail/whenItemGoes'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { useOpenForm } from '@/ui/fields/openForms'
import { bookedAmong, chargesOf, consumptionText, updateConsumptionState, usedOf } from './consumption'
import { minibarApi, type MinibarRecord } from './minibarApi'
import { askToCharge, askToEdit, askToReset, type ConsumptionAction } from './questions'

/** To look once more before booking. Then the server hears of it all the same. */
const LONGEST_LOOK_MS = 4000

interface MinibarSubject {
  /** 0 if there is nothing to show. */
  unitID: number
  /** "DD.MM.YYYY". Whatever is sent is booked for today. */
  date: string
  unitName?: string
  /** Without it, a right in any zub counts. */
  zubID?: number
  /** Where the counts can be continued once the screen has gone. Without it, that is the screen itself. */
  page?: string
}

interface Charge {
  action: ConsumptionAction
  minibar: MinibarRecord
}

/** What the member has counted, by article, and the minibar as they knew it. */
interface Count {
  used: Partial<Record<number, number>>
  knownAs: MinibarRecord | undefined
}

type Counts = Partial<Record<number, Count>>

const without = (ID: number, { [ID]: _, ...others }: Counts): Counts => others

/** The minibars of one unit on one day. Its host says when to read them anew. */
export function useMinibarCtrl({ unitID, date, unitName, zubID, page }: MinibarSubject) {
  /** Counts that were entered and not sent, by minibar. No load touches them. */
  const { form, input } = useKeptInput(
    () => {
      const form = shallowReactive<{ unsent: Counts }>({ unsent: {} })
      return { form, input: createFormInput(() => form) }
    },
    { title: () => [t('Minibar', 'housekeeping'), unitName].filter(Boolean).join(': ') },
  )
  const hasUnsent = () => Object.keys(form.unsent).length > 0
  /** The one on show: the subject's, until something is to be booked on a later one. */
  const day = ref(date)
  const sent = shallowReactive(new Set<number>())
  /** What was last sent of each, which may have arrived without an answer. */
  const tried = new Map<number, MinibarRecord>()
  /** Booked ones that are being corrected. */
  const reopened = shallowReactive(new Set<number>())

  const may = (action: string) =>
    zubID ? rights.hasAccess(zubID, 'minibar', action) : rights.hasSomeAccess('minibar', action)
  const mayUse = computed(() => may('use'))
  // On a bad line the rights can come later than the screen.
  const isOffered = computed(() => unitID > 0 && (mayUse.value || may('read')))

  async function readMinibars(query: { date?: string } = { date: day.value }) {
    const { minibarList, minibarStockChanges } = await minibarApi.searchMinibar({ unitID, ...query })
    return {
      minibars: updateConsumptionState(minibarList, minibarStockChanges),
      /** The minibars whose consumption is known to be booked by a stock change of the day. */
      bookedIDs: bookedAmong(minibarList, minibarStockChanges),
    }
  }
  const load = useLoadOnce(
    () => (isOffered.value ? readMinibars() : rights.promise.then(() => undefined)),
    isOffered,
  )
  const loaded = computed(() => load.data.value?.minibars ?? [])
  const find = (ID: number) => loaded.value.find((minibar) => minibar.ID === ID)
  watch(load.data, () => reopened.clear(), { flush: 'sync' })

  const minibarList = computed(() =>
    loaded.value.map((minibar) => ({
      ...minibar,
      articles: minibar.articles.map((article) => ({
        ...article,
        used: form.unsent[minibar.ID]?.used[article.ID] ?? article.used,
      })),
    })),
  )

  const address = page ?? readAddress().address
  const openForm = useOpenForm({
    keep: () => ({
      address,
      words: consumptionText(
        minibarList.value.filter(({ ID }) => form.unsent[ID]).flatMap(({ articles }) => articles),
      ),
    }),
  })
  // An earlier run of the app, or the room's other page, may have left some. What has been entered here since goes before.
  watch(
    () => leftForms.value.find((left): left is LeftForm => left.kind === 'form' && left.address === address),
    (left) => {
      if (!left?.state) return
      const entered = form.unsent
      input.putBack({ ...left, state: left.state })
      form.unsent = { ...form.unsent, ...entered }
      openForm.noteTry(left.tried)
      forgetLeft(left.ID)
    },
    { immediate: true },
  )
  // The guest is to be charged, whoever cleans the room now.
  whenItemGoes(() => hasUnsent() && openForm.phase === 'editing' && putAside(openForm))

  /** The member knows by now what has been booked. Of their own counts only some still have to be sent. */
  function keepCounts(booked: MinibarRecord, isUnsent: (articleID: number, count?: number) => boolean): void {
    const counts = Object.entries(form.unsent[booked.ID]?.used ?? {})
    const used = Object.fromEntries(counts.filter(([articleID, count]) => isUnsent(Number(articleID), count)))
    const others = without(booked.ID, form.unsent)
    form.unsent = Object.keys(used).length ? { ...others, [booked.ID]: { used, knownAs: booked } } : others
  }

  function showCharged(minibar: MinibarRecord): void {
    // What was booked stays on show even if it cannot be read back.
    if (load.data.value) {
      const minibars = loaded.value.map((other) => (other.ID === minibar.ID ? minibar : other))
      load.data.value = { ...load.data.value, minibars }
    }
    // A count that was corrected while the answer was missing still has to be sent.
    keepCounts(minibar, (articleID, count) => usedOf(minibar, articleID) !== count)
    sent.add(minibar.ID)
    // What is booked must not seem to be on its way until that has been read.
    void load.refresh()
  }

  /** Whatever is booked now is booked for today. Gives whether another day was on show. */
  function turnToToday(): boolean {
    const before = day.value
    day.value = getDateTextFromSeconds(today())
    if (day.value === before) return false
    sent.clear()
    return true
  }

  /** What a colleague has booked meanwhile is shown, and not replaced unseen. */
  async function ask({ action, minibar }: Charge): Promise<boolean> {
    const { ID } = minibar
    const before = form.unsent[ID]?.knownAs ?? find(ID)
    const bookedFor = getDateTextFromSeconds(today())
    if (!(await askToCharge(action, bookedFor === date ? undefined : bookedFor))) return false
    turnToToday()
    await within(LONGEST_LOOK_MS, load.refresh())
    const now = find(ID)
    if (!before || !now || !load.data.value?.bookedIDs.has(ID)) return true
    const known = [before, minibar, tried.get(ID) ?? minibar]
    if (known.some((one) => isSame(chargesOf(one), chargesOf(now)))) return true
    if (!(await askToEdit(now))) return false
    keepCounts(now, (articleID) => usedOf(now, articleID) === usedOf(before, articleID))
    reopened.add(ID)
    return false
  }

  let charge: Charge
  const charging = useFormSubmit<unknown>({
    sender: 'action',
    isValid: () => ask(charge),
    send() {
      const { action, minibar } = charge
      tried.set(minibar.ID, minibar)
      const charges = action === 'noConsumption' ? undefined : chargesOf(minibar)
      return minibarApi.debitMinibarStock({ unitID, minibarID: minibar.ID, charges })
    },
    async findOut() {
      const { minibar } = charge
      // It may have been sent on the day before.
      for (const bookedFor of new Set([day.value, date])) {
        const { minibars, bookedIDs } = await readMinibars({ date: bookedFor })
        const now = minibars.find(({ ID }) => ID === minibar.ID)
        if (!now || !bookedIDs.has(now.ID) || !isSame(chargesOf(now), chargesOf(minibar))) continue
        day.value = bookedFor
        return there(true)
      }
      return missing
    },
    onFailure: useActionFailure(),
    onSaved: () => showCharged(charge.minibar),
    // The minibar beside it may be next.
    leave: () => false,
  })

  const resetting = useItemAction({
    ask: (_: MinibarRecord) => askToReset(),
    send: ({ ID: minibarID, minibarTypeID: typeID }) =>
      minibarApi.resetMinibarStock({ minibarID, typeID, unitID }),
    after({ ID }) {
      form.unsent = without(ID, form.unsent)
      sent.delete(ID)
      return load.refresh(() => readMinibars({}))
    },
  })

  useLossPreventer(() => ({
    isDirty: hasUnsent,
    // It also asks about what a field of the checklists beside the minibar cannot read.
    hintText: hasUnsent()
      ? t('Do you really want to leave without saving your minibar charges?', 'housekeeping')
      : t('Do you want to discard your changes?', 'mobileApp'),
  }))

  return proxyRefs({
    hasUnsent: computed(hasUnsent),
    /** The one on show, unless it is the subject's. */
    laterDay: computed(() => (day.value === date ? undefined : day.value)),
    minibarList,
    mayUse,
    isFirstLoad: computed(() => isOffered.value && load.isLoading.value && !load.data.value),
    load,
    isBusy: computed(() => charging.isSaving.value || resetting.isBusy),
    /** Counts that wait to be sent keep their minibar open, also when the one beside it has been booked. */
    isTaken: ({ ID }: MinibarRecord) =>
      (load.data.value?.bookedIDs.has(ID) || sent.has(ID)) && !reopened.has(ID) && !form.unsent[ID],
    /** A booked consumption that is corrected to nothing has to be sent as such: "none" alone would not take it back. */
    actionFor({ ID, articles }: MinibarRecord): ConsumptionAction {
      const before = find(ID)?.articles ?? []
      return [...articles, ...before].some(({ used }) => used) ? 'submit' : 'noConsumption'
    },

    onChargeChange({ ID }: MinibarRecord, articleID: number, count: number): void {
      const { used, knownAs = find(ID) } = form.unsent[ID] ?? {}
      form.unsent = { ...form.unsent, [ID]: { used: { ...used, [articleID]: count }, knownAs } }
    },
    confirmConsumption(action: ConsumptionAction, minibar: MinibarRecord) {
      if (charging.isSaving.value) return undefined
      charge = { action, minibar }
      return charging.submit()
    },
    resetMinibar: resetting.run,
    async openOptionsMenu({ ID }: MinibarRecord): Promise<void> {
      if (!(await askToEdit())) return
      // What was booked on an earlier day would be charged once more.
      if (turnToToday()) await within(LONGEST_LOOK_MS, load.refresh())
      reopened.add(ID)
    },
  })
}

export type MinibarCtrl = ReturnType<typeof useMinibarCtrl>
