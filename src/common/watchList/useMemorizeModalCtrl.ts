/*
 * Backs a dialog that edits the tags, notes and reminder of one watch list entry. The fields live
 * in a reactive form copied from the entry, while the reminder is chosen in a separate object
 * whose changes are written into the form as a time. Saving and removing run as guarded actions,
 * and each closes the dialog only once its call has succeeded.
 */
import { computed, proxyRefs, reactive, toRefs, watch } from 'vue'
import { getDateTimeText } from '@/core/dates/dateTexts'
import { errorHandler } from '@/core/errors/errorHandler'
import { useAction } from '@/core/errors/useAction'
import { t } from '@/i18n/lang'
import { hasPassed } from '@/lib/dates/stamps'
import { memorized } from '@/shell/watchList/memorized'
import { watchListApi } from '@/shell/watchList/watchListApi'
import type { ListType, WatchListEntryRecord } from '@/shell/watchList/watchListEntry'
import { nothingNew } from '../sending/newEntry'
import { useFormSubmit } from '../form/useFormSubmit'
import { useInputGuard } from '../form/useInputGuard'
import { reminderOf, remindTimeOf } from './reminder'

/**
 * Tags are copied so that editing the form leaves the entry's own array alone. An empty remind
 * time becomes `undefined`.
 */
const optionsOf = ({ tags, notes, remindTime }: WatchListEntryRecord) => ({
  tags: [...tags],
  notes,
  remindTime: remindTime || undefined,
})

export function useMemorizeModalCtrl(
  entry: WatchListEntryRecord,
  listType: ListType,
  close: (result: 'changed' | 'removed') => void,
) {
  const form = reactive(optionsOf(entry))
  const input = useInputGuard(() => form, {
    inWords: ({ notes, remindTime }) => [
      [t('Note', 'home'), notes],
      [t('Reminder', 'home'), getDateTimeText(remindTime)],
    ],
  })
  const reminder = reactive(reminderOf(entry.remindTime))
  const remind = () => (form.remindTime = remindTimeOf(reminder, new Date()))
  // Synchronous, so that a save or check right after a choice already reads the new time from the
  // form.
  watch(reminder, remind, { flush: 'sync' })

  const saving = useFormSubmit({
    isValid() {
      // Counted from now, however long the sheet has been open.
      if (reminder.kind === 'time') remind()
      // A new one that lies in the past would never come, as its field says.
      return !form.remindTime || form.remindTime === entry.remindTime || !hasPassed(form.remindTime)
    },
    newest: nothingNew,
    /** The member may have changed the entry on another phone. */
    async catchUp() {
      // An entry is matched by type and ID together. If it is gone from the list, the form stays
      // as it is.
      const lists = await watchListApi.fetch()
      const present = lists[listType].find(
        ({ itemType, itemID }) => itemType === entry.itemType && itemID === entry.itemID,
      )
      if (present) input.catchUp(optionsOf(present))
    },
    send: () => memorized.add(entry.itemType, entry, { ...form }, listType),
    leave: () => close('changed'),
  })
  const removal = useAction(async () => {
    await memorized.remove(entry.itemType, entry, listType)
    close('removed')
  })

  return proxyRefs({
    ...toRefs(form),
    reminder,
    knownTags: memorized.getTagArray(listType),

    skipsDialog: computed({
      // Stored the other way round: ticking "skip" saves `false` for showing the options.
      get: () => !memorized.getShowOptions(listType),
      set: (skips) => void memorized.setShowOptions(listType, !skips).catch(errorHandler.errorMessage),
    }),

    save: saving.submit,
    isSaving: saving.isSaving,
    remove: removal.run,
    isRemoving: removal.isBusy,
  })
}
