import { shallowReactive, shallowRef } from 'vue'
import { fitImage } from '@/core/http/fitImage'
import type { ZubMap, ZubRecord } from './records'

const IDS_PER_ZUB = 2 ** 32

const held = shallowRef<ZubMap>({})

/**
 * A zub can list thousands of members: only its own fields and its member map's entries are tracked. The categories that a
 * screen has attached stay, since it may be open when the base data is read anew.
 */
function adopt(zub: ZubRecord): ZubRecord {
  const { ideaCategories } = held.value[zub.ID] ?? {}
  const logo40px = zub.logo ? `${fitImage(zub.logo, undefined, 40)}&v=${zub.lastChange ?? ''}` : undefined
  return shallowReactive({ ideaCategories, ...zub, logo40px, users: shallowReactive(zub.users) })
}

/** The raw zub map. Screens use `zubs`. */
export const zubsCore = {
  get: (): ZubMap => held.value,

  /** Ascending by ID. */
  getArray: (): ZubRecord[] => Object.values(held.value),

  set(map: ZubMap | null): void {
    held.value = Object.fromEntries(Object.values(map ?? {}).map((zub) => [zub.ID, adopt(zub)]))
  },

  /** The zub that a network-wide ID belongs to. */
  switchToZubId: (id: number): number => Math.floor((id - 1) / IDS_PER_ZUB) + 1,
}
