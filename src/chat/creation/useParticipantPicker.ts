/*
 * Joins two paged lists that the server searches, groups and people, into one picker in which the
 * people follow once the last page of groups is in. One search text feeds both. The list that is
 * growing is the one to load next. The selection lives in the caller's ref, and the recipients and
 * the head count are derived from it.
 */
import { computed, proxyRefs, ref, watch, type Ref } from 'vue'
import { hasRef, withoutRef, type RecipientType, type SearchResult } from '@/common/pickers/frame/picker'
import { groupResult, idsOf, memberResult } from '@/common/pickers/recipients/recipientRef'
import { userCore } from '@/core/session/userCore'
import { zubs } from '@/core/zubs/zubs'
import { chatApi } from '../core/chatApi'
import type { ChatRecipients } from '../core/recipients'
import { usePagedSearch } from '../core/usePagedSearch'

const PAGE_SIZE = 40

/** What the picker begins with. */
export const firstGroupsOf = (zubId: number) =>
  chatApi.getGroupMembers({ zubId, page: 1, limit: PAGE_SIZE, searchTerm: '' })

export const resultsOf = ({ userIDs, groupIDs }: ChatRecipients): SearchResult[] => [
  ...groupIDs.map(groupResult),
  ...userIDs.map(memberResult),
]

/** Lets the member pick from the people and groups of a network, whom the server searches. */
export function useParticipantPicker(
  zubId: number,
  selected: Ref<readonly SearchResult[]>,
  readFirstGroups = () => firstGroupsOf(zubId),
) {
  const search = ref('')
  const shownType = ref<RecipientType | 'both'>('both')

  const groups = proxyRefs(
    usePagedSearch(
      async ({ page, search: searchTerm }) => {
        // Only the first page without a search comes from readFirstGroups. A reader passed in has
        // to keep to PAGE_SIZE, or page 2 would not follow on.
        const isFirst = page === 1 && !searchTerm
        const answer = await (isFirst
          ? readFirstGroups()
          : chatApi.getGroupMembers({ zubId, page, limit: PAGE_SIZE, searchTerm }))
        return { items: answer.data, hasMore: answer.hasMoreListing }
      },
      ({ ID }) => ID,
    ),
  )
  const users = proxyRefs(
    usePagedSearch(
      async ({ page, search: searchTerm }) => {
        const answer = await chatApi.getUserMembers({ zubId, page, limit: PAGE_SIZE, searchTerm })
        return { items: answer.data, hasMore: answer.hasMoreListing }
      },
      ({ ID }) => ID,
    ),
  )
  // Both lists restart after their own pause, the hidden one too. groups.hasMore is then true
  // again, so with both types shown the people vanish until the groups are through.
  watch(search, (text) => (groups.search = users.search = text))

  // filter makes a new array, so sort leaves the held order alone. Only loaded people are sorted:
  // a later page can put names between those shown.
  const others = computed(() =>
    users.items
      .filter(({ ID }) => ID !== userCore.get().ID)
      .sort((one, other) => one.name.localeCompare(other.name)),
  )
  const showsGroups = computed(() => shownType.value !== 'user')
  /** After the last group. */
  const showsUsers = computed(
    () => shownType.value === 'user' || (shownType.value === 'both' && !groups.hasMore),
  )
  const growing = computed(() => (showsUsers.value ? users : groups))

  // Runs at once, and again when growing switches to the other list. One that holds entries
  // already is left as it is.
  watch(growing, (list) => void (list.items.length === 0 && list.loadMore()), { immediate: true })

  // Somebody picked singly and through a group counts once: for member 7, picking 3 and a group of
  // 3, 7 and 9 makes 3 people.
  return proxyRefs({
    search,
    shownType,
    selected,
    /** What can be taken back. The member's own place in a group is given up by leaving it. */
    removable: computed(() => withoutRef(selected.value, memberResult(userCore.get().ID))),
    groups: computed(() => (showsGroups.value ? groups.items : [])),
    users: computed(() => (showsUsers.value ? others.value : [])),
    /** The list whose next page is due. */
    growing,
    isSelected: (result: SearchResult) => hasRef(selected.value, result),
    toggle: (result: SearchResult) =>
      (selected.value = hasRef(selected.value, result)
        ? withoutRef(selected.value, result)
        : [...selected.value, result]),
    recipients: computed(() => ({
      userIDs: idsOf(selected.value, 'user'),
      groupIDs: idsOf(selected.value, 'group'),
    })),
    /** Everybody whom the selection covers, the member included. */
    uniqueUsersCount: computed(
      () =>
        new Set([
          userCore.get().ID,
          ...idsOf(selected.value, 'user'),
          ...idsOf(selected.value, 'group').flatMap(zubs.getGroup2Users),
        ]).size,
    ),
  })
}
