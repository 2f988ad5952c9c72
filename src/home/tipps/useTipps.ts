import { computed, proxyRefs, reactive, ref, shallowReactive } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { DAY } from '@/lib/dates/units'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import { tippsApi, type Tipp, type TippKind } from './tippsApi'

const TippDetailSheet = lazyDialog(() => import('./TippDetailSheet.vue'))

export type TippsType = 'tipps' | 'updates' | 'tippsAndUpdates'

/** Within the last seven days. */
export const isEntryCreatedWithinLastSevenDays = (time: number): boolean =>
  Date.now() / 1000 - time <= 7 * DAY

/** The position after `from` whose entry the member has not set aside; from the last on, it starts over. */
export function nextPosition(entries: readonly Tipp[], from: number): number {
  const steps = entries.map((_, step) => (from + step + 1) % entries.length)
  return steps.find((position) => !entries[position]?.ignore) ?? from
}

/** The product updates, and the tips once there is no update left. An important new update opens by itself. */
export function useTipps(type: TippsType) {
  const lists = shallowReactive<Record<TippKind, readonly Tipp[]>>({ tipp: [], update: [] })
  const positions = reactive<Record<TippKind, number>>({ tipp: 0, update: 0 })
  const kind = ref<TippKind>(type === 'tipps' ? 'tipp' : 'update')
  let isOpen = false

  async function load(of: TippKind): Promise<void> {
    // The home screen does without them when they cannot be read.
    lists[of] = await tippsApi.getList(of).catch(() => [])
    positions[of] = of === 'tipp' ? Math.floor(Math.random() * lists[of].length) : 0
    if (of === 'update' && !lists.update.length) await showTipps()
  }

  async function showTipps(): Promise<void> {
    if (type !== 'tippsAndUpdates') return
    kind.value = 'tipp'
    await load('tipp')
  }

  const shown = computed(() => lists[kind.value][positions[kind.value]])

  function showNext(of: TippKind): void {
    positions[of] = nextPosition(lists[of], positions[of])
  }

  async function drop(of: TippKind, ID: number): Promise<void> {
    lists[of] = lists[of].filter((entry) => entry.ID !== ID)
    positions[of] = lists[of].length ? positions[of] % lists[of].length : 0
    if (of === 'update' && !lists.update.length) await showTipps()
  }

  const noticing = useAction(async ({ kind: of, ID }: Tipp) => {
    await tippsApi.noticed(ID)
    await drop(of, ID)
  })

  /** One at a time. */
  async function showTippDetailModal(tippID: number): Promise<void> {
    if (isOpen) return
    isOpen = true
    const sheet: DialogHandle<Tipp> = dialogs.open(TippDetailSheet, { tippID })
    const noticed = await unlessDismissed(sheet).finally(() => (isOpen = false))
    if (noticed) await drop(noticed.kind, noticed.ID)
  }

  void load(kind.value).then(() => {
    const [first] = lists.update
    if (first?.important && !first.isSeen) void showTippDetailModal(first.ID)
  })

  return proxyRefs({
    shown,
    count: computed(() => lists[kind.value].length),
    showNext: () => showNext(kind.value),
    tippNoticed: noticing.run,
    isNoticing: noticing.isBusy,
    showTippDetailModal,
  })
}
