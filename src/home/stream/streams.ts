import type { SavedFilterRecord, SettingToSave } from '@/core/settings/settingsApi'
import { isRecord } from '@/lib/wire'

export type StreamType = 'Activitystream' | 'Notifications' | 'Moments'
/** The tabs of the home screen. The board stands beside the streams, so that it takes no room from them. */
export type HomeTab = StreamType | 'Dashboard'

export const SETTINGS_MODULE = 'home'

const settingsOf = ({ settings }: SavedFilterRecord) => (isRecord(settings) ? settings : {})

/** The member's choice holds over the zub's. The phone never opens on the moments. */
export function defaultStreamOf(
  zub: { products: readonly string[]; defaultStreamType?: string } | undefined,
  saved: readonly SavedFilterRecord[],
): StreamType {
  const own = saved.map((record) => settingsOf(record).defaultStream).findLast(Boolean)
  const wantsNotifications = (own ?? zub?.defaultStreamType) === 'Notifications'
  return wantsNotifications || !zub?.products.includes('activityStream') ? 'Notifications' : 'Activitystream'
}

/** What to save to make a stream the default. Other clients keep further values in the same records. */
export function defaultStreamSettings(
  type: StreamType,
  saved: readonly SavedFilterRecord[],
): SettingToSave[] {
  const untitled = saved.filter(({ title }) => !title)
  return (untitled.length ? untitled : [undefined]).map((record) => ({
    settingID: record?.ID,
    module: SETTINGS_MODULE,
    title: '',
    settings: { ...(record && settingsOf(record)), defaultStream: type },
    default: true,
  }))
}
