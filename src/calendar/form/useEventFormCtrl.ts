import { computed, inject, provide, proxyRefs, reactive, shallowRef, type InjectionKey } from 'vue'
import { createFormUploads } from '@/common/form/formUploads'
import { createTextMerger } from '@/common/form/templateText'
import { useFormFolds } from '@/common/form/useFormFolds'
import { useFormStart } from '@/common/form/useFormStart'
import { useFormTemplates } from '@/common/templates/form/useFormTemplates'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { dequeueFiles } from '@/core/files/cameraQueue'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { roomLocations } from '@/core/reference/roomLocations'
import { taskCategories } from '@/core/reference/typeTrees'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { getDateFromText } from '@/lib/dates/stamps'
import { toFlag, toNumber } from '@/lib/wire'
import { usePostWriteLock } from '@/shell/form/postWriteLock'
import { useScreen } from '@/shell/screen/useScreen'
import { entriesOf } from '@/tasks/form/model/entries'
import { repetitionOf, withDeadlineDay, type RepeatChoice } from '@/tasks/form/model/schedule'
import type { TaskKey } from '@/tasks/item/taskRecord'
import { calendars } from '../calendars/calendars'
import { eventsApi, toEventDetail, type EventAnswer, type EventDetail } from '../event/eventsApi'
import { applyEvent, applyTemplate } from './model/applyEvent'
import { newEventForm, withStart, type EventForm } from './model/eventForm'
import { eventDraftSaver, useEventSave } from './useEventSave'

type EventFold = 'accordionRemind' | 'accordionNotifications'

/** The appointment that the address names; nothing for a new one. */
function editedKey(): TaskKey | undefined {
  const taskID = routeParams.id('taskID')
  return taskID ? { taskID, dayID: routeParams.id('dayID') ?? 0 } : undefined
}

/** The day that the address asks for, else today. */
function askedDay(): Date {
  const time = toNumber(routeParams.get('time'))
  return time ? new Date(time * 1000) : getDateFromText(routeParams.get('date')) || new Date()
}

function createCtrl() {
  const key = editedKey()
  const editMode = routeParams.get('editMode') === 'future' ? 'future' : 'onlyMe'
  const zubID = routeParams.id('zubID') ?? 0
  const canStart = key !== undefined || zubID in zubs.get()

  const form: EventForm = reactive(newEventForm(zubID, askedDay()))
  const files = createFormUploads('tasks/attachement', { zubID })
  const folds = useFormFolds<EventFold>()
  const mergeText = createTextMerger()
  const edited = shallowRef<EventDetail>()

  /** Those that take new appointments, and the one that the appointment is in. */
  const offeredCalendars = computed(() =>
    calendars
      .getCalendarsForZub(form.zubID)
      .filter(
        ({ ID, isActive, mayWrite }) => (isActive && mayWrite) || ID === edited.value?.event.calendarID,
      ),
  )

  /** The first of these that takes the appointment, else the only one that does. */
  function offeredOf(...wanted: (number | null | undefined)[]): number {
    const offered = offeredCalendars.value.map(({ ID }) => ID)
    const found = wanted.find((ID) => ID && offered.includes(ID))
    return found ?? (offered.length === 1 ? offered[0] : undefined) ?? 0
  }

  /** The one that the address names, else the member's own. */
  function defaultCalendar(): number {
    const ownID = user.get().ID
    const own = offeredCalendars.value.find(
      ({ personalCalendarForUser }) => personalCalendarForUser === ownID,
    )
    return offeredOf(routeParams.id('calendarID'), own?.ID)
  }

  function adoptFiles({ event }: EventDetail, record?: TemplateRecord): void {
    const { taskID, dayID, attachementPoolID: poolId } = event
    const subject = { taskID, dayID, poolId, transferID: record?.transfer?.ID }
    files.adopt(subject, event.attachements, record !== undefined)
  }

  /** A template gives way to what the member has typed already, unless they have chosen it since. */
  function fillFrom(detail: EventDetail, record: TemplateRecord): void {
    const changes = applyTemplate(detail.event, record)
    const isDefault = record === templates.loadedDefaultTemplate.value
    const { headline, startTime, endTime, deadline, calendarID, location } = form
    adoptFiles(detail, record)
    Object.assign(form, changes, {
      body: mergeText(form.body, changes.body ?? ''),
      // A template without a calendar leaves that to the member, so that nothing lands in their own unseen.
      calendarID: offeredOf(changes.calendarID, isDefault ? calendarID : undefined),
      ...(headline && !isFilled.value && { headline }),
      // The zub's default template says nothing about the day and the room that the member has come for.
      ...(isDefault && { startTime, endTime, deadline }),
      ...(isDefault && location.length > 0 && { location }),
    })
  }

  const templates = useFormTemplates<EventAnswer>({
    kind: 'calendar',
    loader: (answer, record) => fillFrom(toEventDetail(answer), record),
    prepareFiles: () => files.ticketFor({ isDraft: true }),
    submitForTemplate: eventDraftSaver(form),
    draftFacts: () => ({
      tmObject: { ...form, deadlineOption: undefined },
      editedItem: key,
      editedItemTemplateID: edited.value?.event.templateID,
    }),
    isBusy: (): boolean => !isFilled.value || save.isSaving.value,
  })

  const save = useEventSave(form, {
    isEdit: key !== undefined,
    files,
    templates,
    onInvalid: () => folds.showErrors(),
  })

  const loadChoices = () =>
    Promise.all([calendars.load(), Promise.allSettled([roomLocations.load(), taskCategories.load()])])

  async function startEdit(item: TaskKey): Promise<void> {
    const [detail] = await Promise.all([eventsApi.detail(item, { isEdit: true }), loadChoices()])
    const draft = templates.isDraftEdit ? templates.lastSavedDraft.value : undefined
    adoptFiles(detail, draft)
    Object.assign(form, applyEvent(detail.event, editMode), draft && applyTemplate(detail.event, draft))
    edited.value = detail
  }

  async function startNew(): Promise<void> {
    await loadChoices()
    form.calendarID ||= defaultCalendar()
    if (!form.location.length) form.location = entriesOf(roomLocations, routeParams.id('locationID'))
    if (!form.category.length)
      form.category = entriesOf(taskCategories, taskCategories.getDefaultCategory(zubID))
    await templates.initTemplates(zubID)
  }

  // Once: what arrives later renews only the calendars on offer, and never what the member has typed.
  const { start, isFilled } = useFormStart({
    async fill() {
      if (!canStart) await router.replace('/calendar')
      else await (key ? startEdit(key) : startNew())
    },
    uploadApi: files.uploadApi,
    photos: key || !canStart ? [] : dequeueFiles(),
  })

  usePostWriteLock(
    () =>
      edited.value && {
        itemType: 'task',
        itemID: edited.value.event.taskID,
        zubID: edited.value.event.zubID,
        isLocked: toFlag(edited.value.isLocked),
        renew: true,
      },
  )

  /** A new appointment can be written at once; an edit or a draft has to be read first. */
  const isShown = computed(() => canStart && (isFilled.value || !(key ?? templates.isEditingDraft)))

  useScreen(() => ({
    title: key ? t('Edit appointment', 'tasks') : t('New appointment', 'tasks'),
    subTitle: zubs.getArray().length > 1 ? zubs.getName(form.zubID) : undefined,
    back: true,
    action: {
      title: key && t('Save', 'calendar'),
      run: save.submit,
      busy: save.isSaving.value,
      // Sent any earlier, a new one would be missing the calendar that the form is about to choose.
      disabled: !isFilled.value,
    },
  }))

  return proxyRefs({
    form,
    isEdit: key !== undefined,
    /** Of a series, only this occurrence is edited. */
    isOneOfSeries: computed(
      () => key !== undefined && editMode === 'onlyMe' && (form.orgRepeatType ?? 'noRepeat') !== 'noRepeat',
    ),
    edited,
    offeredCalendars,
    uploadApi: files.uploadApi,
    errors: save.errors,
    templates,
    start,
    isShown,
    fold: folds.fold,

    setStart: (time: number | null) => time && Object.assign(form, withStart(form, time)),
    setRepeatChoice: (choice: RepeatChoice) => Object.assign(form, repetitionOf(choice, form.repeatRate)),
    toggleWeekday(index: number): void {
      form.repeatdays = withDeadlineDay(form.repeatdays.with(index, !form.repeatdays[index]), form.startTime)
    },
  })
}

type EventFormCtrl = ReturnType<typeof createCtrl>

const KEY: InjectionKey<EventFormCtrl> = Symbol('appointment form')

/** The controller of the appointment form. Its parts reach it through `useEventForm`. */
export function useEventFormCtrl(): EventFormCtrl {
  const ctrl = createCtrl()
  provide(KEY, ctrl)
  return ctrl
}

export function useEventForm(): EventFormCtrl {
  const ctrl = inject(KEY)
  if (!ctrl) throw new Error('A part of the appointment form stands outside of it')
  return ctrl
}
