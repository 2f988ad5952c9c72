/*
 * Holds the form state of a dialog that edits one stored entry of either list. The fields start
 * from the entry passed in. Saving turns them into entry options, merges these with a fresh read
 * of the lists and hands the result to `memorized.add`, while removal goes straight to
 * `memorized.remove`.
 */
import { computed, proxyRefs, reactive, ref } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { useAction } from '@/core/errors/useAction'
import { useLossPreventer } from '../form/lossPreventer'
import { mergeChanges } from '../form/mergeChanges'
import { useSentForm } from '../form/sentForm'
import { memorized } from './memorized'
import { reminderOf, remindTimeOf } from './reminder'
import { watchListApi, type EntryOptions } from './watchListApi'
import type { ListType, WatchListEntryRecord } from './watchListEntry'

const optionsOf = ({ tags, notes, remindTime }: WatchListEntryRecord): EntryOptions => ({
  tags,
  notes,
  remindTime: remindTime || undefined,
})

export function useMemorizeModalCtrl(entry: WatchListEntryRecord, listType: ListType) {
  const tags = ref([...entry.tags])
  const notes = ref(entry.notes)
  const reminder = reactive(reminderOf(entry.remindTime))

  // Compared as text, so a change that is undone by hand counts as clean again.
  const written = () => JSON.stringify([tags.value, notes.value, reminder])
  const filled = written()
  useLossPreventer({ isDirty: () => written() !== filled })

  /** The entry, with what the member has changed in it on another phone meanwhile. */
  async function changed(entered: EntryOptions): Promise<EntryOptions> {
    const lists = await watchListApi.fetch()
    const present = lists[listType].find(
      ({ itemType, itemID }) => itemType === entry.itemType && itemID === entry.itemID,
    )
    // The entry as it was opened is the common base of the merge. An entry no longer on the list
    // leaves nothing to merge, so the input is sent as entered.
    return present ? mergeChanges(entered, optionsOf(entry), optionsOf(present)) : entered
  }

  const saving = useAction(() => {
    // Reckoned on saving: "in 3 days" counts from then, not from when the dialog opened. Bookmarks
    // are sent without a reminder.
    const remindTime = listType === 'favList' ? undefined : remindTimeOf(reminder, new Date())
    const entered = { tags: tags.value, notes: notes.value, remindTime }
    return sendForm(async () => memorized.add(entry.itemType, entry, await changed(entered), listType))
  })
  const sendForm = useSentForm()
  const removal = useAction(() => memorized.remove(entry.itemType, entry, listType))

  return proxyRefs({
    tags,
    notes,
    reminder,
    knownTags: memorized.getTagArray(listType),

    skipsDialog: computed({
      get: () => !memorized.getShowOptions(listType),
      set: (skips) => void memorized.setShowOptions(listType, !skips).catch(errorHandler.errorMessage),
    }),

    save: saving.run,
    isSaving: saving.isBusy,
    remove: removal.run,
    isRemoving: removal.isBusy,
  })
}
