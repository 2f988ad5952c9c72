import type { GroupRecord } from '@/core/zubs/records'
import type { Searchable } from '../frame/TextIndex'
import { getIndex, groupToIndex, type RecipientScope } from './recipientIndex'
import { RecipientSearch } from './RecipientSearch'

export interface RecipientSearchOptions extends Partial<Omit<RecipientScope, 'zubIDs'>> {
  /** All zubs when left out. */
  zubs?: number | readonly number[] | null
  hideExternalUserHint?: boolean
  zeroGroupMembersHint?: boolean
  /** Builds the index at once, not when the picker is first opened. */
  preload?: boolean
}

export const asyncRecipientsSearch = {
  /** A picker's own search; of members and groups, unless one is switched off. It needs no releasing. */
  get(options: RecipientSearchOptions = {}): RecipientSearch {
    const { zubs, withMembers = true, withGroups = true } = options
    const scope = { ...options, zubIDs: zubs ? [zubs].flat() : [], withMembers, withGroups }

    // A shared index is asked for on every opening, to follow the base data. A limited one is built only once.
    let own: Promise<Searchable> | undefined
    const loadOwn = () => (own = own?.catch(() => getIndex(scope)) ?? getIndex(scope))
    const api = new RecipientSearch((scope.memberIDs ?? scope.groupIDs) ? loadOwn : () => getIndex(scope))

    api.exclusionCriteria = options.exclusionCriteria ?? []
    api.hideExternalUserHint = options.hideExternalUserHint ?? false
    api.zeroGroupMembersHint = options.zeroGroupMembersHint ?? false
    if (options.preload) void api.onFocusInput()
    return api
  },

  /** A search over an index of the caller's own, built with `groupToIndex`. */
  getApi(index: Searchable, customGroups: Readonly<Record<number, GroupRecord>> = {}): RecipientSearch {
    const api = new RecipientSearch(() => Promise.resolve(index))
    api.customGroups = customGroups
    api.setIndex(index)
    return api
  },

  groupToIndex,
}
