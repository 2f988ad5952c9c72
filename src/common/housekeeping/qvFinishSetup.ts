import { computed, shallowRef } from 'vue'
import { isFinalRefusal } from '@/core/http/refusals'
import { isSame } from '@/lib/collections/keepSame'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { detached, lazy } from '@/lib/detached'
import { useRetries } from '@/lib/useRetries'
import { within } from '@/lib/within'
import { today } from './day'
import type { LabelRecord } from './setup/labelRecord'
import { getSetupState, isInspecting, type RoutineRecord, type SetupStateRecord } from './setup/setupState'
import { buildPalette, STARTING_PALETTE, type Palette } from './status/palette'
import type { BasicSettingsType } from './variant'

/**
 * Whose set-up a work or a room goes by: that of its hotel's housekeeping, or of its preventive maintenance. A work says so
 * itself.
 */
export interface SetupOwner {
  zubID: number
  /** Housekeeping, unless given. */
  basicSettingsType?: BasicSettingsType
}

function createSetup(zubID: number, type: BasicSettingsType) {
  const state = shallowRef<SetupStateRecord>()
  /** The latest read. It has no answers once it has failed, and the next try asks for its day. */
  let latest: { day: number; answers?: UpdatingPromise<SetupStateRecord> } | undefined
  let hasBegun = false
  /** What it lacked. The server may not know it either, so each is looked for once. */
  const missed = new Set<string>()
  const retries = useRetries(() => read({ anew: true }).catch(() => undefined))

  function read({ day = latest?.day ?? today(), anew = false } = {}): Promise<SetupStateRecord> {
    if (latest?.answers && latest.day === day && !anew) return latest.answers
    hasBegun = true
    const answers = getSetupState({ day, zubID, type }, { anew })
    const own = (latest = { day, answers })

    function accept(next: SetupStateRecord): void {
      if (latest !== own) return
      if (!answers.isProvisional()) retries.isOver()
      if (!isSame(state.value, next)) state.value = next
    }
    function fail(reason: unknown): void {
      if (latest !== own) return
      latest = { day }
      if (!isFinalRefusal(reason)) retries.hasFailed()
    }
    detached(() => void answers.each(accept, fail))
    return answers
  }

  return {
    read,
    /** Reads it anew, unless what is on its way may have it. */
    lookFor(name: string): void {
      if (latest?.answers?.isProvisional() || missed.has(name)) return
      missed.add(name)
      read({ anew: true }).catch(() => undefined)
    },
    /** Stays while another day is read. */
    get state(): SetupStateRecord | undefined {
      if (!hasBegun) read().catch(() => undefined)
      return state.value
    },
    get known(): SetupStateRecord | undefined {
      return state.value
    },
    colors: computed((): Palette => {
      if (!state.value?.defaultColors) return STARTING_PALETTE
      const { defaultColors, settings } = state.value
      return buildPalette([defaultColors, settings.colorSettings], isInspecting(state.value))
    }),
  }
}

const LONGEST_WAIT_MS = 4000

const setups = new Map<string, () => ReturnType<typeof createSetup>>()

function setupOf({ zubID, basicSettingsType: type = 'housekeeping' }: SetupOwner) {
  const key = `${zubID}/${type}`
  const known = setups.get(key)
  if (known) return known()
  const setup = lazy(() => createSetup(zubID, type))
  setups.set(key, setup)
  return setup()
}

/** What is not there may have been made since the last read. */
function orLookFor<Entry>(owner: SetupOwner, name: string, entry: Entry | undefined): Entry | undefined {
  if (!entry && qvFinishSetup.stateOf(owner)) setupOf(owner).lookFor(name)
  return entry
}

/**
 * The settings, routines and labels by which each hotel words, colours and counts its rooms and the work in them. Despite its
 * name it finishes no set-up. There is no present one: whoever shows something says whose it is.
 */
export const qvFinishSetup = {
  /** Reactive. Nothing until it has been read, which the first caller starts. After a failure it is read again. */
  stateOf: (owner: SetupOwner): SetupStateRecord | undefined =>
    owner.zubID ? setupOf(owner).state : undefined,

  /** Reactive. The same for whoever needs it only once something else has had it read. */
  knownStateOf: (owner: SetupOwner): SetupStateRecord | undefined => setupOf(owner).known,

  /** Reactive. One that has been made since the last read follows. */
  labelOf: (owner: SetupOwner, ID: number): LabelRecord | undefined =>
    orLookFor(
      owner,
      `label ${ID}`,
      qvFinishSetup.stateOf(owner)?.labels.find((label) => label.ID === ID),
    ),

  /** The same. */
  routineOf: (owner: SetupOwner, ID: number): RoutineRecord | undefined =>
    orLookFor(
      owner,
      `routine ${ID}`,
      qvFinishSetup.stateOf(owner)?.routines.find((routine) => routine.ID === ID),
    ),

  colorsOf: (owner: SetupOwner): Palette =>
    qvFinishSetup.stateOf(owner) ? setupOf(owner).colors.value : STARTING_PALETTE,

  /** For whoever can't do without. The state of one day differs from another's in its daily steps only. */
  read: (owner: SetupOwner, day?: number): Promise<SetupStateRecord> => setupOf(owner).read({ day }),

  /** For whoever would rather wait a moment than show the usual words first. Never rejects. */
  async ready(owner: SetupOwner): Promise<void> {
    if (owner.zubID) await within(LONGEST_WAIT_MS, qvFinishSetup.read(owner)).catch(() => undefined)
  },

  /** Something in it has been changed. */
  renew(owner: SetupOwner): void {
    setupOf(owner)
      .read({ anew: true })
      .catch(() => undefined)
  },
}
