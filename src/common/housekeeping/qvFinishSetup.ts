import { computed, shallowReactive, shallowRef } from 'vue'
import { isFinalRefusal } from '@/core/http/refusals'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { isSame } from '@/lib/collections/keepSame'
import { detached, lazy } from '@/lib/detached'
import { useRetries } from '@/lib/useRetries'
import { dayOf, today } from './day'
import type { LabelRecord } from './setup/labelRecord'
import {
  getSetupState,
  isInspecting,
  readSetupState,
  type BasicSettings,
  type RoutineRecord,
  type SetupKey,
  type SetupStateRecord,
} from './setup/setupState'
import { buildPalette, STARTING_PALETTE, type Palette } from './status/palette'
import { setColorCss } from './status/statusStyles'
import type { BasicSettingsType } from './variant'

const selection: SetupKey = shallowReactive({ day: today(), zubID: false, type: null })
/** The date on which `selection.day` was chosen. If they are equal, the member chose "today". */
let selectedOn = selection.day
/**
 * Stays while another day, zub or variant loads, so that texts and colours do not flicker. `askedAt` is 0 for what the phone
 * has kept, which stands in only until the server has answered.
 */
const loaded = shallowRef<{ key: SetupKey; state: SetupStateRecord; askedAt: number }>()
/** Those of other zubs whose work is listed beside that of the selected one, by zub and variant. */
const others = shallowReactive(new Map<string, SetupStateRecord>())
const palette = shallowRef(STARTING_PALETTE)
/** The reads that the server has yet to answer. */
const underWay = new Map<string, Promise<SetupStateRecord>>()

const idOf = ({ day, zubID, type }: SetupKey) => [day, zubID, type].join()
const othersKey = (zubID: number) => [zubID, selection.type].join()
const isSelected = (key: SetupKey) => idOf(key) === idOf(selection)
const state = computed(() => loaded.value?.state)
const cached = computed(() => (loaded.value && isSelected(loaded.value.key) ? loaded.value.state : undefined))
const availableLabels = computed(() => new Map(state.value?.labels.map((label) => [label.ID, label])))

export function getDefaultZub(type: BasicSettingsType | null): number | undefined {
  const { zub } = zubGlobals
  return (type === 'ppm' ? zub?.ppmZubID : zub?.housekeepingZubID) ?? zub?.ID
}

function initColors({ defaultColors, settings }: SetupStateRecord): void {
  if (!defaultColors) {
    console.error('ERROR! Default colors not loaded! Aborting color loading')
    return
  }

  palette.value = buildPalette([defaultColors, settings.colorSettings], qvFinishSetup.isInspectionEnabled)
  setColorCss(palette.value)
}

const retries = lazy(() => useRetries(() => initSelf(true).catch(() => undefined)))

/** Answers and failures for a selection that has been left meanwhile reach only those who asked. */
function load(key: SetupKey, anew: boolean): Promise<SetupStateRecord> {
  const answers = getSetupState(key, { anew })
  const id = idOf(key)
  const hasEnded = () => underWay.get(id) === answers && underWay.delete(id)

  function accept(state: SetupStateRecord): void {
    const askedAt = answers.isProvisional() ? 0 : answers.askedAt()
    if (askedAt) hasEnded()
    if (!isSelected(key)) return
    if (askedAt) retries().isOver()
    const known = loaded.value && idOf(loaded.value.key) === id ? loaded.value : undefined
    if (known && askedAt < known.askedAt) return
    if (known && isSame(known.state, state)) {
      known.askedAt = askedAt
      return
    }
    loaded.value = { key, state, askedAt }
    initColors(state)
  }

  function fail(reason: unknown): void {
    hasEnded()
    if (isSelected(key) && !isFinalRefusal(reason)) retries().hasFailed()
  }

  underWay.set(id, answers)
  detached(() => void answers.each(accept, fail))
  return answers
}

/**
 * Loads what belongs to the selected day, zub and variant, unless it is there; with `force` also then, since something has
 * changed. It is read again after a failure, of which only the screens of housekeeping tell.
 */
function initSelf(force = false): Promise<SetupStateRecord> {
  selection.zubID ||= getDefaultZub(selection.type) ?? false
  const key = { ...selection }
  if (force) return load(key, true)
  const running = underWay.get(idOf(key))
  if (running) return running
  return cached.value && loaded.value?.askedAt ? Promise.resolve(cached.value) : load(key, false)
}

/** The state by which a work or a room of that zub goes: that of no other, so nothing while it is not known. */
const stateOf = (zubID?: number): SetupStateRecord | undefined =>
  !zubID || zubID === loaded.value?.key.zubID ? state.value : others.get(othersKey(zubID))

/** Reads the state of a zub that is not selected, for `stateOf`. */
async function readOther(zubID: number): Promise<void> {
  const key = othersKey(zubID)
  others.set(key, await readSetupState({ ...selection, zubID }))
}

/** Changes day and zub in one step, with one load. */
function select({
  day = selection.day,
  zubID = selection.zubID,
}: Partial<SetupKey>): Promise<SetupStateRecord> {
  const next = { ...selection, day: dayOf(day), zubID }
  if (!isSelected(next)) {
    Object.assign(selection, next)
    selectedOn = today()
  }
  return initSelf()
}

/**
 * The selected day, zub and variant of housekeeping and preventive maintenance, and the settings, routines and labels
 * that the server has for them. Despite its name it finishes no set-up. Reads are reactive. There is one selection for
 * the whole app, so every screen sets its variant on entry.
 */
export const qvFinishSetup = {
  get day(): number {
    return selection.day
  },
  /** For a screen whose address names no day: the selected one, but not a "today" that has passed. */
  get startDay(): number {
    return selection.day === selectedOn ? today() : selection.day
  },
  get selectedZub(): number | false {
    return selection.zubID
  },
  get currentBasicSettingsType(): BasicSettingsType | null {
    return selection.type
  },
  get loadedForBasicSettingsType(): BasicSettingsType | null | undefined {
    return loaded.value?.key.type
  },

  initSelf,
  select,
  stateOf,
  readOther,
  setZub: (zubID: number) => select({ zubID }),
  setBasicSettingsType: (type: BasicSettingsType): void => {
    selection.type = type
  },

  /** For views that only show texts and colours, and can do without: never rejects. */
  async ensureLoaded(type?: BasicSettingsType): Promise<void> {
    if (type) selection.type = type
    await initSelf().catch(() => undefined)
  },

  /** The state of the present selection; nothing while it is being read. */
  get responseCache(): SetupStateRecord | undefined {
    return cached.value
  },
  get settings(): SetupStateRecord['settings'] | undefined {
    return state.value?.settings
  },
  get basicSettings(): BasicSettings {
    return state.value?.settings.basicSettings ?? {}
  },
  get qvColors(): Palette {
    return palette.value
  },

  get routines(): RoutineRecord[] {
    return state.value?.routines ?? []
  },
  get isInspectionEnabled(): boolean {
    return isInspecting(state.value)
  },
  getRoutineByID: (ID: number): RoutineRecord | undefined =>
    state.value?.routines.find((routine) => routine.ID === ID),

  getLabelByID: (ID: number): LabelRecord | undefined => availableLabels.value.get(ID),
  getActiveAvailableLabels: (): Map<number, LabelRecord> =>
    new Map([...availableLabels.value].filter(([, label]) => label.activationStatus === 'activated')),
}
