import { shallowRef } from 'vue'
import { isFinalRefusal } from '@/core/http/refusals'
import { loginProcess } from '@/core/session/loginProcess'
import { userCore } from '@/core/session/userCore'
import { lazy } from '@/lib/detached'
import { useRetries } from '@/lib/useRetries'
import { within } from '@/lib/within'
import {
  deleteSetting,
  fetchSettings,
  readSettings,
  saveSetting,
  type SavedFilterRecord,
  type SettingsByModule,
  type SettingToSave,
} from './settingsApi'

/** A route that waits for the settings must open all the same. */
const LONGEST_WAIT_MS = 5000

/** Nothing until there is an answer. */
const settings = shallowRef<SettingsByModule>()
let latestRead = 0

const retries = lazy(() => useRetries(refresh))

function tryAgain(failure: unknown): void {
  if (!isFinalRefusal(failure)) retries().hasFailed()
}

/** A failure keeps the settings held, so that saved filters do not vanish in a stairwell. */
async function refresh(): Promise<void> {
  const read = ++latestRead
  try {
    const fresh = await fetchSettings()
    retries().isOver()
    if (read === latestRead) settings.value = fresh
  } catch (failure) {
    tryAgain(failure)
  }
}

/** After a lost answer the server may have followed. */
const sent = (write: Promise<void>): Promise<void> =>
  write.catch((failure: unknown) => {
    void refresh()
    throw failure
  })

/** Ends with the settings that the phone holds, if there are any, and goes on to the server's. */
function readFirst(): Promise<void> {
  const read = ++latestRead
  return new Promise((resolve) => {
    const accept = (held: SettingsByModule) => {
      if (read === latestRead) settings.value = held
      resolve()
    }
    void readSettings().each(accept, (failure) => {
      tryAgain(failure)
      resolve()
    })
  })
}

const load = lazy(() => loginProcess().then(() => within(LONGEST_WAIT_MS, readFirst())))

/** The member's settings that follow them from device to device, grouped by module. */
export const userSettings = {
  /** Resolves once there are settings, from the store or the server, or else when the first read after login has ended or taken too long. */
  load,
  refresh,

  /** Reactive. Whoever goes on without the settings may get them later. */
  get isResolved(): boolean {
    return settings.value !== undefined
  },

  /** Reactive. */
  get(module: string): readonly SavedFilterRecord[] {
    void load()
    return settings.value?.get(module) ?? []
  },

  /**
   * Saves for the member who is logged in, unless `userID` says otherwise, and resolves once `get` shows the result.
   * Rejects when the server refuses.
   */
  async setSettingsFor(setting: SettingToSave): Promise<void> {
    await sent(saveSetting({ userID: userCore.get().ID || undefined, ...setting }))
    await refresh()
  },

  async deleteSavedSettings(settingID: number): Promise<void> {
    await sent(deleteSetting(settingID))
    settings.value = new Map(
      [...(settings.value ?? [])].map(([module, records]) => [
        module,
        records.filter(({ ID }) => ID !== settingID),
      ]),
    )
  },
}
