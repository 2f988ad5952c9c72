/*
 * Loads the setting groups of a zub, converts their wire numbers and keeps them in a reactive list
 * behind a handle. A map holds one promise per zub, so callers that ask at the same time share a
 * single load. The list is replaced as a whole: by a later answer to the first request, by
 * refresh(), or by the refresh that a cacheUpdated event starts.
 */
import { shallowRef } from 'vue'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { detached } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { readEach, toNumber, type WireNumber } from '@/lib/wire'

/** A room type or asset group with its work settings for one routine. */
export interface SettingGroupRecord<ID = number> {
  ID: ID
  name: string
  /** Shared by the setting groups of one room type across routines. */
  superSettingGroupID: ID
  routineID: ID
  /** "all" means every room. */
  type?: string
  activationStatus: string
  assetTypeID?: ID | null
  workSettings: { settingCondition: string; labelSettings?: { labelID: ID }[] }[]
  workUnits?: { ID: ID }[]
}

export interface SettingGroupsAnswer {
  success: boolean
  settingGroups?: SettingGroupRecord<WireNumber>[]
}

export interface SettingGroupHandle {
  /** Reactive. */
  readonly settingGroups: SettingGroupRecord[]
  /** Settles with the server's fresh answer. */
  refresh(): Promise<void>
  getByRoutineIDs(routineIDs?: readonly number[]): SettingGroupRecord[]
}

function toSettingGroups(answer: SettingGroupsAnswer): SettingGroupRecord[] {
  // An assetTypeID that converts to 0 becomes undefined, so readers meet one value for "none".
  return readEach(ensureSuccess(answer).settingGroups, (wire) => ({
    ...wire,
    ID: toNumber(wire.ID),
    superSettingGroupID: toNumber(wire.superSettingGroupID),
    routineID: toNumber(wire.routineID),
    assetTypeID: toNumber(wire.assetTypeID) || undefined,
    workSettings: readEach(wire.workSettings, (setting) => ({
      ...setting,
      labelSettings: readEach(setting.labelSettings, (label) => ({
        ...label,
        labelID: toNumber(label.labelID),
      })),
    })),
    workUnits: readEach(wire.workUnits, ({ ID }) => ({ ID: toNumber(ID) })),
  }))
}

async function createHandle(zubID: number): Promise<SettingGroupHandle> {
  const request = () => ajax<SettingGroupsAnswer>('housekeeping/settingGroup/getAll')
  const answers = request().postc({ zubID })
  const groups = shallowRef(toSettingGroups(await answers))
  let refreshes = 0

  async function refresh() {
    // Only the latest refresh may write. If the first one answers after a second has begun,
    // attempt 1 no longer equals refreshes 2 and its answer is dropped.
    const attempt = ++refreshes
    const fresh = toSettingGroups(await request().post({ zubID }))
    if (attempt === refreshes) groups.value = fresh
  }

  detached(() => {
    // Once a refresh has begun, a further answer to the first request is ignored, so it cannot
    // overwrite newer groups.
    void answers.update((answer) => {
      if (answer.success && !refreshes) groups.value = toSettingGroups(answer)
    })
    rootBus.on('cacheUpdated', (keys) => {
      // After a failure the list stays as it is until the next hint.
      if (keys.includes('settingGroups')) refresh().catch(() => undefined)
    })
  })

  return {
    // A getter, because a plain property would keep the first array after groups.value is
    // replaced.
    get settingGroups() {
      return groups.value
    },
    refresh,
    getByRoutineIDs: (routineIDs = []) =>
      groups.value.filter(({ routineID }) => routineIDs.includes(routineID)),
  }
}

const handles = new Map<number, Promise<SettingGroupHandle>>()

export const settingGroups = {
  /** One handle per zub serves all callers. */
  getForZub(zubID: number): Promise<SettingGroupHandle> {
    const handle = handles.get(zubID) ?? createHandle(zubID)
    handles.set(zubID, handle)
    // A failed load leaves the map, so the next call tries again. The caller still gets the
    // rejection from the returned promise.
    handle.catch(() => handles.delete(zubID))
    return handle
  },
}
