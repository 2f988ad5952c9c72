/*
 * Gathers what an input may suggest into one computed list. The options choose the zubs, whose
 * members, groups and trees are read from shared stores inside the computed values; lists named by
 * a path are fetched in `load` and read back from its data. Both kinds pass through `allowed`
 * before they are joined with the tree entries. The order given here still counts after a search,
 * because the sort in `suggest` is stable and leaves equal places as they were.
 */
import { computed } from 'vue'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { useLoadOnce } from '@/core/http/useLoad'
import { isActive, toUser, type UserRecord } from '@/core/members/records'
import type { GroupRecord, WireGroup } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { toList, toNumber, type WireList } from '@/lib/wire'
import { getCachedUser, initUsers, type MemberPage } from '../recipients/memberCache'
import { followBaseData } from '../recipients/recipientIndex'
import { treeKindOf, type TreeSource } from '../trees/treeKinds'
import { treeEntries } from './suggest'
import type { Suggestion } from './tagItem'

/** With `all` "none", only the members and groups whose IDs are keys here are offered. */
export interface AllowedIds {
  all?: string | boolean
  users?: Readonly<Record<number, unknown>>
  groups?: Readonly<Record<number, unknown>>
}

export interface AutocompleteOptions {
  /** Whose lists are offered: true for all zubs, or one zub's ID. Without it nothing is suggested. */
  autocomplete?: boolean | number | null
  /** True for those of the chosen zubs, or the path of an endpoint that lists them. */
  users?: boolean | string
  groups?: boolean | string
  tree?: TreeSource
  includeDeactivated?: boolean
  allowedIds?: AllowedIds | null
}

const readList = <Answer>(path: string) => ajax<Answer>(path).get(false)

async function readUsers(path: string): Promise<UserRecord[]> {
  const { users } = ensureHolds(await readList<MemberPage>(path), 'users')
  return toList(users).map(toUser)
}

async function readGroups(path: string): Promise<GroupRecord[]> {
  const { groups } = ensureHolds(await readList<{ groups?: WireList<WireGroup> }>(path), 'groups')
  const noCounts = { userCount: 0, externalUserCount: 0, userStatesCount: {} }
  // Later spreads win: zero counts are the defaults, then comes the group as `zubs` has it, then
  // the answer. The numbers are converted last, since `groups` below compares `isPublic` strictly
  // with 1 and a "1" would drop out.
  return toList(groups).map((group) => ({
    ...noCounts,
    ...zubs.getGroup(toNumber(group.ID)),
    ...group,
    ID: toNumber(group.ID),
    zubID: toNumber(group.zubID),
    isPublic: toNumber(group.isPublic),
  }))
}

/** All that an input may suggest: groups, then tree entries, then members. It follows the options and the data. */
export function useCandidates(options: () => AutocompleteOptions) {
  const chosenZubs = computed(() => {
    const { autocomplete } = options()
    return zubs.getArray().filter(({ ID }) => autocomplete === true || ID === autocomplete)
  })
  const tree = computed(() => {
    const source = options().tree
    return source && treeKindOf(source)
  })
  const roots = computed(() => chosenZubs.value.flatMap(({ ID }) => tree.value?.service.get(ID) ?? []))

  const load = useLoadOnce(
    async () => {
      const { users, groups } = options()
      const zubIDs = chosenZubs.value.map(({ ID }) => ID)
      followBaseData()
      // All four start together, and one rejection fails the whole load. Only the two fetched
      // lists are kept from the results.
      const [listedUsers, listedGroups] = await Promise.all([
        typeof users === 'string' ? readUsers(users) : [],
        typeof groups === 'string' ? readGroups(groups) : [],
        users === true && zubIDs.length > 0 && initUsers(zubIDs),
        tree.value?.service.load?.(),
      ])
      return { users: listedUsers, groups: listedGroups }
    },
    () => [options().users, options().groups, chosenZubs.value.map(({ ID }) => ID)].join(),
  )

  // Only the keys count, not their values: with `all` "none" and users { 5: false }, member 5
  // passes. A kind without a map then lets nothing through.
  function allowed<Entry extends { ID: number }>(entries: Entry[], kind: 'users' | 'groups'): Entry[] {
    const { allowedIds } = options()
    return allowedIds?.all === 'none' ? entries.filter(({ ID }) => ID in (allowedIds[kind] ?? {})) : entries
  }

  const members = computed(() => {
    const { users, includeDeactivated } = options()
    if (users !== true) return allowed(load.data.value?.users ?? [], 'users')
    // Activity is tested before duplicates are merged, so a member who is inactive in one zub but
    // active in another is still offered.
    const entries = chosenZubs.value
      .flatMap((zub) => Object.values(zub.users))
      .filter((entry) => isActive(entry) || includeDeactivated)
    // Someone in two chosen zubs comes up twice; the Map keeps the later record, and the sort puts
    // the members in order of ID.
    const unique = [...new Map(entries.map((entry) => [entry.ID, entry])).values()].sort(
      (a, b) => a.ID - b.ID,
    )
    // A record without a name is filled up from the member cache; one that is still nameless is
    // left out of `candidates`.
    return allowed(unique, 'users').map((entry) =>
      entry.name ? entry : { ...entry, ...getCachedUser(entry.ID) },
    )
  })

  const groups = computed(() => {
    const all =
      options().groups === true
        ? chosenZubs.value.flatMap((zub) => Object.values(zub.groups))
        : (load.data.value?.groups ?? [])
    return allowed(all, 'groups').filter(({ isPublic }) => isPublic === 1)
  })

  const candidates = computed<Suggestion[]>(() =>
    [...groups.value, ...roots.value.flatMap((root) => treeEntries(root)), ...members.value].filter(
      ({ name }) => name,
    ),
  )

  return { candidates, tree, roots, load }
}

export type Candidates = ReturnType<typeof useCandidates>
