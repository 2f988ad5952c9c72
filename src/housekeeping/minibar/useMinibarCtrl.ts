import { computed, proxyRefs, ref, shallowReactive, watch } from 'vue'
import { OtherResponse } from '@/common/sending/otherResponse'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { saysSame } from '@/common/sending/written'
import { today } from '@/common/housekeeping/day'
import { ensureAsShown, ifKnown } from '@/common/sending/readAgain'
import { useActionFailure, useItemAction } from '@/common/item/useItemAction'
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { missing, there } from '@/core/errors/outcome'
import { useLoadOnce } from '@/core/http/useLoad'
import { rights } from '@/core/rights/rights'
import { t } from '@/i18n/lang'
import { within } from '@/lib/within'
import {
  chargesOf,
  consumptionText,
  isChargedAs,
  isKnownAs,
  replacesOthers,
  updateConsumptionState,
} from './consumption'
import { minibarApi, type MinibarRecord } from './minibarApi'
import { askToCharge, askToEdit, askToReset, type ConsumptionAction } from './questions'
import { useCounts, type CountedRoom } from './useCounts'

/** For the minibars of another day. */
const LONGEST_READING_MS = 4000

interface MinibarSubject extends CountedRoom {
  /** 0 if there is nothing to show. */
  unitID: number
  /** "DD.MM.YYYY". Whatever is sent is booked for today. */
  date: string
  /** Without it, a right in any zub counts. */
  zubID?: number
}

interface Charge {
  action: ConsumptionAction
  minibar: MinibarRecord
  /** What the member has read of today's booking. */
  known: MinibarRecord | undefined
}

/** The minibars of one unit on one day. Its host says when to read them anew. */
export function useMinibarCtrl({ unitID, date, zubID, ...room }: MinibarSubject) {
  /** The one on show: the subject's, until something is to be booked on a later one. */
  const day = ref(date)
  const sent = shallowReactive(new Set<number>())
  /** Booked ones that are being corrected. */
  const reopened = shallowReactive(new Set<number>())

  const may = (action: string) =>
    zubID ? rights.hasAccess(zubID, 'minibar', action) : rights.hasSomeAccess('minibar', action)
  const mayUse = computed(() => may('use'))
  // On a bad line the rights can come later than the screen.
  const isOffered = computed(() => unitID > 0 && (mayUse.value || may('read')))

  async function readMinibars(query: { date?: string } = { date: day.value }) {
    const { minibarList, minibarStockChanges } = await minibarApi.searchMinibar({ unitID, ...query })
    return updateConsumptionState(minibarList, minibarStockChanges)
  }
  const load = useLoadOnce(
    () => (isOffered.value ? readMinibars() : rights.promise.then(() => undefined)),
    isOffered,
  )
  const loaded = computed(() => load.data.value ?? [])
  const find = (ID: number) => loaded.value.find((minibar) => minibar.ID === ID)
  watch(load.data, () => reopened.clear(), { flush: 'sync' })

  const counts = useCounts(() => loaded.value, room)
  const { openForm, minibarList } = counts

  function showCharged(minibar: MinibarRecord): void {
    const booked = { ...minibar, isBooked: true }
    // What was booked stays on show even if it cannot be read back.
    if (load.data.value)
      load.data.value = loaded.value.map((other) => (other.ID === booked.ID ? booked : other))
    // A count may have been corrected while the answer was missing.
    counts.noteBooked(booked)
    sent.add(booked.ID)
    // What is booked must not seem to be on its way until that has been read.
    void load.refresh()
  }

  const bookingDay = () => getDateTextFromSeconds(today())

  /** Whatever is booked now is booked for today. */
  async function turnToToday(): Promise<void> {
    if (day.value === bookingDay()) return
    day.value = bookingDay()
    sent.clear()
    await within(LONGEST_READING_MS, load.refresh())
  }

  async function readBooked(minibar: MinibarRecord): Promise<MinibarRecord> {
    const minibars = await readMinibars({ date: bookingDay() })
    return minibars.find(({ ID }) => ID === minibar.ID) ?? { ...minibar, isBooked: false }
  }
  const knownOf = ({ ID }: MinibarRecord) =>
    day.value === bookingDay() ? (counts.of(ID)?.knownAs ?? find(ID)) : undefined

  const saidOf = (minibar: MinibarRecord) => ({ minibarID: minibar.ID, charges: chargesOf(minibar) })

  /** What a colleague has booked meanwhile is read before it is replaced. */
  async function catchUp(): Promise<void> {
    const now = await ifKnown(readBooked(charge.minibar))
    const { minibar, known } = charge
    if (!now || isKnownAs(now, known) || isChargedAs(now, minibar) || !replacesOthers(minibar, now, known))
      return
    if (saysSame(saidOf(now), openForm.tried?.said)) return
    const booked = consumptionText(now.articles) || t('No consumption', 'housekeeping')
    throw new OtherResponse([booked], () => (charge.known = now))
  }

  let charge: Charge
  openForm.describe({
    // Counts of the minibar beside it are still to be sent.
    sets: () => (counts.areOnlyOf(charge.minibar.ID) ? `minibar ${charge.minibar.ID}` : undefined),
  })
  const charging = useFormSubmit<unknown>({
    sender: 'action',
    said: () => ({ ...counts.input.contents(), ...saidOf(charge.minibar) }),
    async isValid() {
      if (!(await askToCharge(charge.action, bookingDay() === date ? undefined : bookingDay()))) return false
      await turnToToday()
      return true
    },
    catchUp,
    send() {
      const { action, minibar } = charge
      const charges = action === 'noConsumption' ? undefined : chargesOf(minibar)
      return minibarApi.debitMinibarStock({ unitID, minibarID: minibar.ID, charges })
    },
    async findOut() {
      const { minibar } = charge
      // It may have been sent on the day before.
      for (const bookedFor of new Set([day.value, date])) {
        const now = (await readMinibars({ date: bookedFor })).find(({ ID }) => ID === minibar.ID)
        if (!now?.isBooked || !isChargedAs(now, minibar)) continue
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
    nameOf: () => openForm.title?.() ?? '',
    ask: (_: MinibarRecord) => askToReset(),
    catchUp: (minibar) =>
      ensureAsShown(readBooked(minibar), {
        isSame: (now) => isKnownAs(now, knownOf(minibar)),
        async show() {
          await turnToToday()
          await load.refresh()
        },
      }),
    send: ({ ID: minibarID, minibarTypeID: typeID }) =>
      minibarApi.resetMinibarStock({ minibarID, typeID, unitID }),
    after({ ID }) {
      counts.drop(ID)
      sent.delete(ID)
      return load.refresh(() => readMinibars({}))
    },
  })

  return proxyRefs({
    hasUnsent: computed(counts.hasUnsent),
    /** The one on show, unless it is the subject's. */
    laterDay: computed(() => (day.value === date ? undefined : day.value)),
    minibarList,
    mayUse,
    isFirstLoad: computed(() => isOffered.value && load.isLoading.value && !load.data.value),
    load,
    isBusy: computed(() => charging.isSaving.value || resetting.isBusy),
    /** Counts that wait to be sent keep their minibar open, also when the one beside it has been booked. */
    isTaken: ({ ID }: MinibarRecord) =>
      (find(ID)?.isBooked || sent.has(ID)) && !reopened.has(ID) && !counts.of(ID),
    /** A booked consumption that is corrected to nothing has to be sent as such: "none" alone would not take it back. */
    actionFor({ ID, articles }: MinibarRecord): ConsumptionAction {
      const before = find(ID)?.articles ?? []
      return [...articles, ...before].some(({ used }) => used) ? 'submit' : 'noConsumption'
    },

    onChargeChange: ({ ID }: MinibarRecord, articleID: number, count: number) =>
      counts.enter(ID, articleID, count),
    confirmConsumption(action: ConsumptionAction, minibar: MinibarRecord) {
      if (charging.isSaving.value) return undefined
      charge = { action, minibar, known: knownOf(minibar) }
      return charging.submit()
    },
    resetMinibar: resetting.run,
    async openOptionsMenu({ ID }: MinibarRecord): Promise<void> {
      if (!(await askToEdit())) return
      // What was booked on an earlier day would be charged once more.
      await turnToToday()
      reopened.add(ID)
    },
  })
}

export type MinibarCtrl = ReturnType<typeof useMinibarCtrl>
