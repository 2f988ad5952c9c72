/*
 * Builds the state of a list of people who have, or have not, liked, voted or read. The kind turns
 * the item into deeds by member ID, and the candidates are split by whether they have one. The
 * chosen half is then narrowed by the typed text. Everything is computed, so a change of item,
 * answer or `readChanges` flows through; the caller runs `load`.
 */
import { computed, ref, watch } from 'vue'
import type { UserRecord } from '@/core/members/records'
import { suggest } from '../autocomplete/suggest'
import { getTagClass, type Suggestion } from '../autocomplete/tagItem'
import { useCandidates, type AllowedIds } from '../autocomplete/useCandidates'
import type { PeopleItem, ReadChanges } from './peopleFacts'
import { peopleKinds, type PeopleKind } from './peopleKinds'

export interface PeopleListProps {
  kind: PeopleKind
  item: PeopleItem
  /** The zub whose members are listed; all zubs when left out. */
  zubId?: number
  allowedIds?: AllowedIds | null
  /** For the kind "votes": the ID of the answer. */
  answer?: number
  placeholder?: string
}

const isMember = (entry: Suggestion): entry is UserRecord => getTagClass(entry) === 'user'

export function usePeopleList(props: PeopleListProps) {
  const kind = computed(() => peopleKinds[props.kind])
  const text = ref('')
  const readChanges = ref<ReadChanges>(0)
  // The watcher below sets this at once. A kind without tabs starts with those who have, since it
  // offers no switch to the others. The watched value is a boolean, so a tab picked by hand stays
  // until that boolean changes.
  const showsDone = ref(true)
  watch(
    () => !kind.value.tabs || ['onlyVoted', 'onlyRead'].includes(props.item.only ?? ''),
    (startsWithDone) => (showsDone.value = startsWithDone),
    { immediate: true },
  )

  const { candidates, load } = useCandidates(() => ({
    autocomplete: props.zubId ?? true,
    users: true,
    allowedIds: props.allowedIds,
    includeDeactivated: props.kind === 'liker' || props.kind === 'reader',
  }))

  const deeds = computed(() =>
    kind.value.deedsOf(props.item, { answer: props.answer, readChanges: readChanges.value }),
  )
  const members = computed(() => candidates.value.filter(isMember))
  // Starts from the candidates, so a deed by someone who is not among them is neither shown nor
  // counted.
  const done = computed(() => members.value.filter(({ ID }) => deeds.value.has(ID)))
  const open = computed(() => members.value.filter(({ ID }) => !deeds.value.has(ID)))
  const shown = computed(() => suggest((showsDone.value ? done : open).value, text.value.trim()))

  // Undefined for a kind without tabs. The counts are taken before the typed text narrows the
  // list.
  const tabs = computed(() => {
    const names = kind.value.tabs?.()
    return (
      names && [
        { value: true, label: names.done, count: done.value.length },
        { value: false, label: names.open, count: open.value.length },
      ]
    )
  })

  return { text, readChanges, showsDone, tabs, deeds, shown, load }
}
