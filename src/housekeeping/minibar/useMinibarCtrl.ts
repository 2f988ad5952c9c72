import { computed, proxyRefs, ref, shallowReactive, watch } from 'vue'
import { createFormInput } from '@/common/form/formInput'
import { putAside, readAddress } from '@/common/form/keptForms'
import { forgetLeft, leftForms, type LeftForm } from '@/common/form/leftForms'
import { OtherResponse } from '@/common/form/otherResponse'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useKeptInput } from '@/common/form/useKeptInput'
import { saysSame } from '@/common/form/written'
import { today } from '@/common/housekeeping/day'
import { ifKnown, isAsShown } from '@/common/item/readAgain'
import { useActionFailure, useItemAction } from '@/common/item/useItemAction'
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { missing, there } from '@/core/errors/outcome'
import { useLoadOnce } from '@/core/http/useLoad'
import { rights } from '@/core/rights/rights'
import { t } from '@/i18n/lang'
import { within } from '@/lib/within'
import { whenItemGoes } from '@/shell/detail/whenItemGoes'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { useOpenForm } from '@/ui/fields/openForms'
import {
  chargesOf,
  consumptionText,
  isChargedAs,
  isKnownAs,
  updateConsumptionState,
  usedOf,
} from './consumption'
import { minibarApi, type MinibarRecord } from './minibarApi'
import { askToCharge, askToEdit, askToReset, type ConsumptionAction } from './questions'

/** For the minibars of another day. */
const LONGEST_READING_MS = 4000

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
  /** What the member has read of today's booking. */
  known: MinibarRecord | undefined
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

  /** What is as it was known has not to be sent. */
  function keepCounts(ID: number, counts: Count['used'], knownAs?: MinibarRecord): void {
    const isNew = ([article, count]: [string, number | undefined]) =>
      !knownAs || usedOf(knownAs, Number(article)) !== count
    const used = Object.fromEntries(Object.entries(counts).filter(isNew))
    const others = without(ID, form.unsent)
    form.unsent = Object.keys(used).length ? { ...others, [ID]: { used, knownAs } } : others
  }

  function showCharged(minibar: MinibarRecord): void {
    const { ID } = minibar
    const booked = { ...minibar, isBooked: true }
    // What was booked stays on show even if it cannot be read back.
    if (load.data.value) load.data.value = loaded.value.map((other) => (other.ID === ID ? booked : other))
    // A count that was corrected while the answer was missing still has to be sent.
    keepCounts(ID, form.unsent[ID]?.used ?? {}, booked)
    sent.add(ID)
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
    day.value === bookingDay() ? (form.unsent[ID]?.knownAs ?? find(ID)) : undefined

  const saidOf = (minibar: MinibarRecord) => ({ minibarID: minibar.ID, charges: chargesOf(minibar) })

  /** What a colleague has booked meanwhile is read before it is replaced. */
  async function catchUp(): Promise<void> {
    const now = await ifKnown(readBooked(charge.minibar))
    if (!now || isKnownAs(now, charge.known) || isChargedAs(now, charge.minibar)) return
    if (saysSame(saidOf(now), openForm.tried?.said)) return
    const booked = consumptionText(now.articles) || t('No consumption', 'housekeeping')
    throw new OtherResponse([booked], () => (charge.known = now))
  }

  let charge: Charge
  openForm.describe({
    // Counts of the minibar beside it are still to be sent.
    sets: () =>
      Object.keys(form.unsent).every((ID) => Number(ID) === charge.minibar.ID)
        ? `minibar ${charge.minibar.ID}`
        : undefined,
  })
  const charging = useFormSubmit<unknown>({
    sender: 'action',
    said: () => ({ ...input.contents(), ...saidOf(charge.minibar) }),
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
    ask: (_: MinibarRecord) => askToReset(),
    isAsShown: (minibar) =>
      isAsShown(readBooked(minibar), {
        isSame: (now) => isKnownAs(now, knownOf(minibar)),
        async show() {
          await turnToToday()
          await load.refresh()
        },
      }),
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
      (find(ID)?.isBooked || sent.has(ID)) && !reopened.has(ID) && !form.unsent[ID],
    /** A booked consumption that is corrected to nothing has to be sent as such: "none" alone would not take it back. */
    actionFor({ ID, articles }: MinibarRecord): ConsumptionAction {
      const before = find(ID)?.articles ?? []
      return [...articles, ...before].some(({ used }) => used) ? 'submit' : 'noConsumption'
    },

    onChargeChange({ ID }: MinibarRecord, articleID: number, count: number): void {
      const { used, knownAs = find(ID) } = form.unsent[ID] ?? {}
      const counts = { ...used, [articleID]: count }
      // After a lost answer, more may be booked than is known.
      if (openForm.tried) form.unsent = { ...form.unsent, [ID]: { used: counts, knownAs } }
      else keepCounts(ID, counts, knownAs)
    },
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
