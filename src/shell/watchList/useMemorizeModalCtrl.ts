import { computed, proxyRefs, reactive, ref } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { useAction } from '@/core/errors/useAction'
import { useLossPreventer } from '../form/lossPreventer'
import { useSentForm } from '../form/sentForm'
import { memorized } from './memorized'
import { reminderOf, remindTimeOf } from './reminder'
import type { ListType, WatchListEntryRecord } from './watchListEntry'

export function useMemorizeModalCtrl(entry: WatchListEntryRecord, listType: ListType) {
  const tags = ref([...entry.tags])
  const notes = ref(entry.notes)
  const reminder = reactive(reminderOf(entry.remindTime, new Date()))

  useLossPreventer({ isDirty: () => notes.value !== entry.notes })

  const saving = useAction(() => {
    const remindTime = listType === 'favList' ? undefined : remindTimeOf(reminder, new Date())
    const details = { tags: tags.value, notes: notes.value, remindTime }
    return sendForm(() => memorized.add(entry.itemType, entry, details, listType))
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
