/*
 * Reads the push settings from the server and saves them one value at a time. `read` passes the
 * answer through `toSettings`, which turns loose wire values into plain booleans, numbers and
 * lists, so that callers need not handle a missing timer, group or list. `update` sends a single
 * named value, and a refusal rejects.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import { readEach, toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'

export type PushFlag = 'switch' | 'vibration' | 'sound' | 'iconCounter'

export interface PushType<Flag = boolean> {
  type: string
  label: string
  active: Flag
}

export interface PushTimer {
  /** Hours of the day. */
  start: number
  end: number
  /** By day number, from 1 for Monday. */
  weekdays: Record<string, WireFlag>
}

export interface PushSettings extends Record<PushFlag, boolean> {
  timer: PushTimer
  groups: { name: string; types: PushType[] }[]
  muteZubs: number[]
}

export interface WirePushSettings extends Partial<Record<PushFlag, WireFlag>> {
  timer?: { start?: WireNumber; end?: WireNumber; weekdays?: PushTimer['weekdays'] } | null
  types?: Record<string, { types?: WireList<PushType<WireFlag>> } | null> | null
  muteZubs?: WireNumber[] | null
}

/**
 * The weekday flags stay as the server sent them and only the object around them is new, empty if
 * there was no timer. A group that is null still appears by its name.
 */
function toSettings({ timer, types, ...wire }: WirePushSettings): PushSettings {
  return {
    switch: toFlag(wire.switch),
    vibration: toFlag(wire.vibration),
    sound: toFlag(wire.sound),
    iconCounter: toFlag(wire.iconCounter),
    timer: { start: toNumber(timer?.start), end: toNumber(timer?.end), weekdays: { ...timer?.weekdays } },
    groups: Object.entries(types ?? {}).map(([name, group]) => ({
      name,
      types: readEach(group?.types, ({ type, label, active }) => ({ type, label, active: toFlag(active) })),
    })),
    muteZubs: toList(wire.muteZubs).map(toNumber),
  }
}

export const pushSettingsApi = {
  // The answer is checked for `switch` before it is converted, because `toSettings` treats every
  // field as optional and would not notice that the settings are missing.
  read: () =>
    ajax<WirePushSettings>('pushService/getPushSettings')
      .post()
      .then((answer) => toSettings(ensureHolds(answer, 'switch'))),
  // The value travels as JSON text inside the body: `true` goes as "true", and the list 3, 5 as
  // "[3,5]".
  update: (type: string, value: unknown) =>
    ajax('pushService/updatePushSettings')
      .post({ type, value: JSON.stringify(value) })
      .then(ensureNotRefused),
}
