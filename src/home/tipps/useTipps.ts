import { computed, onScopeDispose, proxyRefs, ref, shallowRef } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { DAY } from '@/lib/dates/units'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import { tippsApi, type Tipp, type TippKind } from './tippsApi'

const TippDetailSheet = lazyDialog(() => import('./TippDetailSheet.vue'))

/** Within the last seven days. */
export const isEntryCreatedWithinLastSevenDays = (time: number): boolean =>
  Date.now() / 1000 - time <= 7 * DAY

/** The product updates, and the tips once there is no update left. An important new update opens by itself. */
export function useTipps() {
  const entries = shallowRef<readonly Tipp[]>([])
  const position = ref(0)
  const shown = computed(() => entries.value[position.value])
  let isOpen = false
  let hasLeft = false
  onScopeDispose(() => (hasLeft = true))

  async function load(kind: TippKind): Promise<void> {
    // The home screen does without them when they cannot be read.
    const listed = await tippsApi.getList(kind).catch(() => [])
    entries.value = listed.filter(({ ignore }) => !ignore)
    position.value = kind === 'tipp' ? Math.floor(Math.random() * entries.value.length) : 0
    if (kind === 'update' && !entries.value.length) await load('tipp')
  }

  function showNext(): void {
    position.value = (position.value + 1) % entries.value.length
  }

  async function drop({ kind, ID }: Tipp): Promise<void> {
    entries.value = entries.value.filter((entry) => entry.ID !== ID)
    if (position.value >= entries.value.length) position.value = 0
    if (kind === 'update' && !entries.value.length) await load('tipp')
  }

  const noticing = useAction(async (tipp: Tipp) => {
    await tippsApi.noticed(tipp.ID)
    await drop(tipp)
  })

  /** One at a time. */
  async function showTippDetailModal(tipp: Tipp): Promise<void> {
    if (isOpen) return
    isOpen = true
    const sheet: DialogHandle<true> = dialogs.open(TippDetailSheet, { tippID: tipp.ID })
    const isNoticed = await unlessDismissed(sheet).finally(() => (isOpen = false))
    if (isNoticed) await drop(tipp)
  }

  void load('update').then(() => {
    const [first] = entries.value
    if (!hasLeft && first?.kind === 'update' && first.important && !first.isSeen)
      void showTippDetailModal(first)
  })

  return proxyRefs({
    shown,
    count: computed(() => entries.value.length),
    showNext,
    tippNoticed: noticing.run,
    isNoticing: noticing.isBusy,
    showTippDetailModal,
  })
}
