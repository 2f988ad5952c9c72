import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureSuccess } from '@/core/http/answers'
import { readEach, toNumber, type WireList, type WireNumber } from '@/lib/wire'

/** One stored setting of a member: a saved list filter, a list style, the editor's colours, the home stream. */
export interface SavedFilterRecord {
  ID: number
  userID: number
  zubID: number | null
  module: string
  title: string
  /** Its shape depends on the module, and other clients write it too: check before use. */
  settings: unknown
  isDefault: boolean
}

interface WireSetting {
  ID: WireNumber
  userID: WireNumber
  zubID: WireNumber | null
  module: string
  title: string | null
  settings: unknown
  default: WireNumber | boolean
}

interface SettingsAnswer {
  success?: boolean
  settings?: Record<string, WireList<WireSetting>> | null
}

/** 0: an ordinary record. 1: the module's default. 2 and true: takes the place of the module's default. */
type DefaultFlag = 0 | 1 | 2 | true

export interface SettingToSave {
  settingID?: number
  userID?: number
  zubID?: number | null
  module: string
  title: string
  settings: unknown
  default: DefaultFlag
}

export type SettingsByModule = ReadonlyMap<string, readonly SavedFilterRecord[]>

function readSetting(wire: WireSetting): SavedFilterRecord {
  return {
    ID: toNumber(wire.ID),
    userID: toNumber(wire.userID),
    zubID: toNumber(wire.zubID) || null,
    module: wire.module,
    title: wire.title ?? '',
    settings: wire.settings,
    isDefault: Number(wire.default) === 1,
  }
}

const request = () => ajax<SettingsAnswer>('user/getUserSettings')

function toSettings(answer: SettingsAnswer): SettingsByModule {
  const { settings } = ensureHolds(answer, 'settings')
  return new Map(
    Object.entries(settings ?? {}).map(([module, records]) => [module, readEach(records, readSetting)]),
  )
}

/** What the phone holds first, then what the server has. */
export const readSettings = () => request().getc().map(toSettings)

/** Fetches them for a phone that holds none yet. A failure is left to whoever reads them. */
export async function prepareSettings(): Promise<void> {
  if (!(await request().stored())) await fetchSettings().catch(() => undefined)
}

export const fetchSettings = () => request().recache().then(toSettings)

export async function saveSetting(setting: SettingToSave): Promise<void> {
  const { settingID = null, userID = null, zubID = null, ...rest } = setting
  const body = { settingID, userID, zubID, ...rest }
  ensureSuccess(await ajax<{ success?: boolean }>('user/saveUserSettings').post(body))
}

export async function deleteSetting(settingID: number): Promise<void> {
  ensureSuccess(await ajax<{ success?: boolean }>('user/deleteUserSettings').post({ settingID }))
}
