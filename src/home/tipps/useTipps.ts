import { computed, onScopeDispose, proxyRefs, ref, shallowRef } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { recordCache } from '@/core/store/recordCache'
import { DAY } from '@/lib/dates/units'
import { afterPaint } from '@/lib/dom/afterPaint'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import { tippsApi, type Tipp } from './tippsApi'

const TippDetailSheet = lazyDialog(() => import('./TippDetailSheet.vue'))

/** Within the last seven days. */
export const isEntryCreatedWithinLastSevenDays = (time: number): boolean =>
  Date.now() / 1000 - time <= 7 * DAY

/** The product updates, and the tips once there is no update left. */
async function readEntries(): Promise<readonly Tipp[]> {
  for (const kind of ['update', 'tipp'] as const) {
    const listed = (await tippsApi.getList(kind)).filter(({ ignore }) => !ignore)
    if (listed.length) return listed
  }
  return []
}

/**
 * Shows what the phone has read the last time, since a line that came later would push the stream down. What it reads now
 * is for the next time, but an important new update opens by itself.
 */
export function useTipps() {
  const store = recordCache<readonly Tipp[]>('tipps')
  const entries = shallowRef<readonly Tipp[]>([])
  const position = ref(0)
  const shown = computed(() => entries.value[position.value])
  let isOpen = false
  let hasDropped = false
  let hasLeft = false
  onScopeDispose(() => (hasLeft = true))

  function showNext(): void {
    position.value = (position.value + 1) % entries.value.length
  }

  /** The next one takes its place. Where no line has come on show, none does now. */
  async function drop({ ID }: Tipp): Promise<void> {
    hasDropped = true
    const rest = entries.value.filter((entry) => entry.ID !== ID)
    const latest = rest.length ? rest : await readEntries().catch(() => [])
    if (rest.length) position.value %= rest.length
    if (entries.value.length) entries.value = latest
    store.keep(latest)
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

  async function readForNextTime(): Promise<void> {
    await afterPaint()
    const latest = await readEntries()
    // The answer may be older than what the member has set aside meanwhile.
    if (!hasDropped) store.keep(latest)
    const [first] = latest
    if (!hasLeft && first?.kind === 'update' && first.important && !first.isSeen)
      await showTippDetailModal(first)
  }

  void store.read().then((list = []) => {
    entries.value = list
    if (list[0]?.kind === 'tipp') position.value = Math.floor(Math.random() * list.length)
  })
  // The home screen does without them when they cannot be read.
  readForNextTime().catch(() => undefined)

  return proxyRefs({
    shown,
    count: computed(() => entries.value.length),
    showNext,
    tippNoticed: noticing.run,
    isNoticing: noticing.isBusy,
    showTippDetailModal,
  })
}
