/*
 * Saves an appointment form in two ways: unchecked as a draft's hidden item, and checked as the
 * appointment itself. A real save first runs `isValid`, then `send`, which gets an upload ticket
 * and stores the form. Afterwards the change is announced and the appointment opened. Errors come
 * from the form's own check and from a title that the server has refused, and both are shown
 * through one computed value.
 */
import { computed, shallowRef } from 'vue'
import type { FormUploads } from '@/common/form/formUploads'
import { openSaved } from '@/common/form/openSaved'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import type { DraftHost } from '@/common/templates/form/useDraftSaving'
import type { FormTemplates } from '@/common/templates/form/useFormTemplates'
import { appHistory } from '@/core/navigation/appHistory'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { announceSave } from '@/shell/items/itemEvents'
import type { PreparedForm } from '@/tasks/form/save/buildRequest'
import { isHeadlineTooLong, showSaveFailure } from '@/tasks/form/save/saveFailure'
import { store, type SaveAnswer } from '@/tasks/form/save/store'
import { keyOf } from '@/tasks/item/taskRecord'
import type { EventForm } from './model/eventForm'
import { validateEvent, type EventErrors } from './model/validateEvent'

const KIND = 'EVENT'

/** Saves the form, unchecked, as the hidden item of its draft. The appointment that is edited stays as it is. */
export function eventDraftSaver(form: EventForm): DraftHost['submitForTemplate'] {
  // The first save has no hidden item and creates one. Later saves pass its ID and change that
  // item.
  return async ({ isPeriodicSave, hiddenItemID: taskID, ticket }) => {
    try {
      const hiddenItem = { taskID, dayID: 0, editMode: taskID ? 'onlyMe' : false } as const
      // The hidden item's keys go over those of the form, so the save cannot land on the
      // appointment being edited.
      const draft = { ...form, ...hiddenItem, orgRepeatType: undefined, ticket }
      const { event } = await store({ ...draft, isTemplate: true, isDraft: true }, KIND)
      const { calendarID, participation, recipientEdit, allDay } = form
      const { remindRecipients, remindCreater, remindSubscriber } = form
      const reminders = { remindRecipients, remindCreater, remindSubscriber }
      return { item: event, options: { calendarID, participation, recipientEdit, allDay, ...reminders } }
    } catch (failure) {
      // Saves that run by themselves fail without a message, so the member is not disturbed while
      // typing. The `false` still tells the caller.
      if (!isPeriodicSave) showSaveFailure(failure, KIND)
      return false
    }
  }
}

interface SaveOptions {
  isEdit: boolean
  files: FormUploads
  templates: FormTemplates
  /** Leads the member to what has to be mended. */
  onInvalid: () => void
}

/** Checks and saves the appointment, and opens it in the form's place. */
export function useEventSave(form: EventForm, { isEdit, files, templates, onInvalid }: SaveOptions) {
  // Stays false until the first attempt to save, so a fresh form shows no errors.
  const formchecked = shallowRef(false)
  // Holds the very title that was refused. The error goes as soon as the title differs, without a
  // watcher.
  const refusedHeadline = shallowRef<string>()

  const errors = computed((): EventErrors => ({
    ...(formchecked.value && validateEvent(form)),
    ...(refusedHeadline.value === form.headline && { headline: t('The title is too long.', 'tasks') }),
  }))

  function isValid(): boolean {
    formchecked.value = true
    // Cleared before the errors are read. Otherwise a refused title would block each further
    // attempt without asking the server again.
    refusedHeadline.value = undefined
    // The check passes over the end of all-day appointments, so it is mended here: from the 5th to
    // the 4th becomes the 5th alone.
    if (form.allDay && form.endTime < form.startTime) form.endTime = form.startTime
    const isComplete = !Object.keys(errors.value).length
    if (!isComplete) onInvalid()
    return isComplete
  }

  /** The draft of an edit changes the appointment that it was made from, unless that has changed since. */
  function target(): Partial<PreparedForm> {
    const original = templates.originalPostID
    if (typeof original !== 'object') return {}
    // Without an edit mode the draft is stored as a new appointment, and the changed original is
    // left alone.
    if (templates.draftMergeConflict) return { editMode: false }
    return { taskID: toNumber(original.taskID), dayID: toNumber(original.dayID) }
  }

  async function send(): Promise<SaveAnswer> {
    // Noted before waiting, as the member may type on while the request runs.
    const { headline } = form
    try {
      const ticket = await files.ticketFor({ isDraft: false })
      // `target` goes last, so that the original's keys replace those in the form.
      return await store({ ...form, ticket, templateID: templates.templateID.value, ...target() }, KIND)
    } catch (failure) {
      if (isHeadlineTooLong(failure)) refusedHeadline.value = headline
      // Thrown on, so that `onFailure` below can tell the member.
      throw failure
    }
  }

  const saving = useFormSubmit({
    isValid,
    uploads: files.uploadApi,
    templates,
    send,
    // By now `send` has marked a refused title, so `onInvalid` finds an error to lead to.
    onFailure(failure) {
      showSaveFailure(failure, KIND, { marksHeadline: true })
      if (isHeadlineTooLong(failure)) onInvalid()
    },
    onSaved: ({ event }) => announceSave(event, { isNew: !isEdit }),
    // An answer without a task has nothing to open, so the way leads back to the calendar.
    leave: ({ event }) =>
      event.taskID
        ? openSaved({ ...keyOf(event), itemType: 'calendarEntry' }, { isNew: !isEdit })
        : appHistory.leaveTo('/calendar', isEdit ? 2 : 1),
  })
  return { errors, ...saving }
}
