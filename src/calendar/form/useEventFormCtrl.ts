/*
 * Holds the state behind the form that creates or edits an appointment. At setup it reads the
 * address once and builds a record around a reactive form, which the checks, the loading and the
 * saving then share. Stored items and templates pass through `fieldsOf` into the form, and
 * `preset` fills what is still empty. As long as `proposedBy` is set, a new appointment may have
 * its times proposed anew by the clock; the setters for times clear it, so that the member's own
 * choice stays.
 */
import { computed, proxyRefs, reactive } from 'vue'
import { createFormRecord } from '@/common/form/item/formRecord'
import { formCtrl } from '@/common/form/formCtrl'
import { useFormErrors } from '@/common/form/useFormErrors'
import { useItemForm } from '@/common/form/item/useItemForm'
import { useItemSave } from '@/common/form/item/useItemSave'
import { useKeptInput } from '@/common/form/useKeptInput'
import { isGivenAsHidden, settleReach } from '@/common/pickers/recipients/allMembers'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { getDateTimeText } from '@/core/dates/dateTexts'
import { routeParams } from '@/core/navigation/routeParams'
import { roomLocations } from '@/core/reference/roomLocations'
import { taskCategories } from '@/core/reference/typeTrees'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { getDateFromText, hasPassed } from '@/lib/dates/stamps'
import { toFlag, toNumber } from '@/lib/wire'
import { entriesOf, loadTreeOf, placeTextOf } from '@/tasks/form/model/entries'
import { repetitionDays, repetitionOf, SCHEDULE_FIELDS, type RepeatChoice } from '@/tasks/form/model/schedule'
import { familySave } from '@/tasks/form/save/familySave'
import { familyRefusals, showSaveFailure } from '@/tasks/form/save/saveFailure'
import { isRepeating, keyOf } from '@/tasks/item/taskRecord'
import { calendars } from '../calendars/calendars'
import { eventsApi, toEventDetail, type EventAnswer, type EventDetail } from '../event/eventsApi'
import { leaveOutsiders } from './leaveOutsiders'
import { applyEvent, applyTemplate, proposedBy, proposedTimes, storedTimes } from './model/applyEvent'
import { endOf, newEventForm, withStart, withTheirTimes, type EventForm } from './model/eventForm'
import { eventInWords } from './model/inWords'
import { eventsAround, newestEvents, toSaved } from './newestEvents'
import { validateEvent, type EventErrors } from './model/validateEvent'

type EventFold = 'accordionRemind' | 'accordionNotifications'

/** The day that the address asks for. */
function askedDay(): Date | undefined {
  // Seconds in `time` win over `date`. A missing or zero `time` falls through to the date, and an
  // unreadable date counts as none.
  const time = toNumber(routeParams.get('time'))
  return time ? new Date(time * 1000) : getDateFromText(routeParams.get('date')) || undefined
}

/**
 * Choices reach the record untyped, so both states are brought to numbers and a flag before they
 * are compared.
 */
const timesIn = ({ startTime, endTime, allDay }: Readonly<Record<string, unknown>>) => ({
  startTime: toNumber(startTime),
  endTime: toNumber(endTime),
  allDay: toFlag(allDay),
})

function createCtrl() {
  const taskID = routeParams.id('taskID')
  const edit = taskID ? { ID: taskID, dayID: routeParams.id('dayID') ?? 0 } : undefined
  // Any other value in the address means this occurrence alone, so the wider change has to be
  // asked for by name.
  const editMode = routeParams.get('editMode') === 'future' ? 'future' : 'onlyMe'
  const zubID = routeParams.id('zubID') ?? 0
  const day = askedDay()
  const create = () => {
    // The callbacks below work on this object itself, so they change it in place rather than
    // replace it.
    const event = reactive(newEventForm(zubID, day))
    return createFormRecord<EventForm>(event, {
      uploadBase: 'tasks/attachement',
      text: 'body',
      inWords: eventInWords,
      choice: [...SCHEDULE_FIELDS, 'startTime', 'endTime', 'allDay', 'proposedBy'],
      // Takes over times from another choice while `withTheirTimes` weighs them against the former
      // ones and those in the form. If the form ends up at the new start, the former times are
      // given back moved to that start; otherwise nothing is.
      followChoice(before, now) {
        const [former, theirs] = [timesIn(before), timesIn(now)]
        Object.assign(event, withTheirTimes(event, former, theirs))
        const { startTime, allDay } = theirs
        return event.startTime === startTime ? { ...withStart(former, startTime), allDay } : undefined
      },
      // Gives times when the appointment is new, its times are still proposed and the start has
      // passed. With a rule of three days, a start on the 7th at nine becomes the 10th once it is
      // ten on the 7th.
      byClock: () =>
        !edit && event.proposedBy && hasPassed(event.startTime) && proposedTimes(event.proposedBy),
      settle(former, entries) {
        settleReach(event)?.(former, entries)
        // In an edit, those already invited stay, even if they do not subscribe to the calendar.
        if (!edit) leaveOutsiders(event, toNumber(former.calendarID))
      },
    })
  }
  const record = useKeptInput(create, { isRead: edit !== undefined })
  const { form, input, uploadApi } = record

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
    // With 3 and 4 on offer, a wanted 4 gives 4 and a wanted 9 gives 0, which the check reports as
    // a missing calendar. With 3 alone on offer, a wanted 9 gives 3.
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

  /** The fields that a template or a draft fills. */
  function templateFields(
    { event }: EventDetail,
    source: TemplateRecord,
    isChosen = false,
  ): Partial<EventForm> {
    // What the member picked from the list and what comes from a draft may set everything; the
    // template that opens with the form has to give way to the address.
    const isDefault = !isChosen && !source.isDraft
    const { startTime, calendarID, location } = form
    // The zub's default template says nothing about the day and the room that the member has come for.
    const keepsTimes = (isDefault && day) || toFlag(source.options.ignoreTimeOptions)
    // The item of another hotel still carries that hotel's `zubID`. It is replaced first, so that
    // the fields are worked out for the hotel of this form.
    const ownEvent = source.transfer ? { ...event, zubID } : event
    // A start handed over here is kept; without one, the template's own rule may set the times.
    const changes = applyTemplate(ownEvent, source, keepsTimes ? startTime : undefined)
    // Later entries win. The stored times are the ground, what the template gives goes over them,
    // and the calendar and a room already set come last.
    return {
      ...(isChosen && !keepsTimes && storedTimes(event, startTime)),
      ...changes,
      proposedBy: proposedBy(source, event, {
        isChosen,
        keepsStart: Boolean(keepsTimes),
        before: form.proposedBy,
      }),
      // A template without a calendar leaves that to the member, so that nothing lands in their own unseen.
      calendarID: offeredOf(changes.calendarID, isDefault ? calendarID : undefined),
      ...(isDefault && location.length > 0 && { location }),
    }
  }

  function fieldsOf(detail: EventDetail, source?: TemplateRecord, isChosen?: boolean): Partial<EventForm> {
    const { event } = detail
    // A new appointment with a source goes through the template's rules. An edit takes the stored
    // event first and lays a template over it, without proposing times.
    const fields =
      source && !edit
        ? templateFields(detail, source, isChosen)
        : { ...applyEvent(event, editMode), ...(source && applyTemplate(event, source)) }
    // A template may leave the title to the member.
    return { ...fields, headline: event.title || form.headline }
  }

  // Fills what is still empty, so values from a template, a draft or the member stay.
  const preset = (): void =>
    input.fill(() => {
      form.calendarID ||= defaultCalendar()
      if (!form.location.length) form.location = entriesOf(roomLocations, routeParams.id('locationID'))
      if (!form.category.length)
        form.category = entriesOf(taskCategories, taskCategories.getDefaultCategory(zubID))
    })

  const { errors, fold, check } = useFormErrors<keyof EventErrors, EventFold>({
    form,
    validate: () => validateEvent(form),
    refusals: familyRefusals,
    tellFailure: (failure) => showSaveFailure(failure, form.type),
  })

  const saving = familySave({
    form,
    // A draft leaves out the former repetition. A real save sends the end that `endOf` works out,
    // the same one that the check of the repetition uses.
    further: (isDraft) => (isDraft ? { orgRepeatType: undefined } : { endTime: endOf(form) }),
    api: eventsApi,
    refOf: (event) => ({ ...keyOf(event), itemType: 'calendarEntry' }),
    // These travel as options of the template, beside the hidden item that holds the content.
    draftOptions() {
      const { calendarID, participation, recipientEdit, allDay, sendCreateNotification } = form
      const { remindRecipients, remindCreater, remindSubscriber } = form
      const reminders = { remindRecipients, remindCreater, remindSubscriber }
      return { calendarID, participation, recipientEdit, allDay, sendCreateNotification, ...reminders }
    },
  })

  const item = useItemForm<EventAnswer, EventDetail>({
    record,
    check,
    edit,
    kind: 'calendar',
    fieldsOf,
    // For a template of another hotel the pool is left out and the transfer named instead, so its
    // files are not taken for files of this form.
    adopt({ event }, source) {
      const { attachementPoolID, attachements } = event
      const transferID = source?.transfer?.ID
      const subject = { ...keyOf(event), poolId: transferID ? undefined : attachementPoolID, transferID }
      uploadApi.adopt(subject, attachements, source !== undefined)
    },
    preset,
    listPath: () => '/calendar',

    // What arrives later renews only the calendars on offer, and never what the member has typed.
    prepare: {
      // Runs before the fields are filled, as the default calendar, room and category are looked
      // up in these three. If one fails to load, the whole step fails.
      load: () =>
        Promise.all([
          calendars.load(),
          loadTreeOf(routeParams.id('locationID'), roomLocations),
          loadTreeOf(null, taskCategories),
        ]),
    },
    read: ({ ID, dayID = 0 }) => eventsApi.detail({ taskID: ID, dayID }, { isEdit: true }),
    toDetail: toEventDetail,
    // Finds an occurrence by its `eventID` after its day has changed: for event 70, now on day 6,
    // it gives [6]. The search lies around the start in the form that was left, which is merged
    // into a copy so that the live form stays untouched.
    async otherDays(_, eventID) {
      if (!eventID) return []
      // What was left of a form is put back only once its appointment is found.
      return (await eventsAround(Object.assign({ ...form }, record.left?.state?.fields)))
        .filter((event) => event.eventID === eventID)
        .map(({ dayID }) => dayID)
    },
    about: ({ event, isLocked }) => ({
      itemType: 'task',
      itemID: event.taskID,
      dayID: event.dayID,
      eventID: event.eventID,
      isOnly: !isRepeating(event),
      zubID: event.zubID,
      isLocked: toFlag(isLocked),
      renew: true,
      templateID: event.templateID,
    }),

    saveDraft: saving.saveDraft,
    // The days of the repetition are derived from the form and go last, so they replace its own.
    draftModel: () => ({ ...form, ...repetitionDays(form) }),
    storedFiles: saving.storedFiles,
  })
  // `offeredCalendars` reads `edited`, which exists from here on. It is computed when first asked
  // for; asking earlier would throw.
  const { frame, edited } = item

  useItemSave(item, {
    title: () => (edit ? t('Edit appointment', 'tasks') : t('New appointment', 'tasks')),
    saveText: () => edit && t('Save', 'calendar'),
    save: saving.save,
    // Reads the appointment again and shapes it like the answer to a save, so both can be handled
    // alike.
    readSaved: async ({ ID, dayID = 0 }) =>
      toSaved((await eventsApi.detail({ taskID: ID, dayID }, { background: true })).event),
    details: () => [placeTextOf(form.location), getDateTimeText(form.startTime)],
    newest: () => newestEvents,
  })

  function setCalendar(calendarID: number): void {
    // Noted before it is overwritten, since `leaveOutsiders` needs the former calendar as well as
    // the new one.
    const formerID = form.calendarID
    form.calendarID = calendarID
    leaveOutsiders(form, formerID)
  }

  /** The form proposes no times any more, also where the member has set the very ones that it did. */
  function setTimes(fields: Partial<EventForm>): void {
    // `proposedBy` stands last, so that no field handed in can set it again.
    Object.assign(form, fields, { proposedBy: undefined })
  }

  // Refs at this level are read without `.value`; those deeper down, as in
  // `frame.start.isLoading`, keep it.
  return proxyRefs({
    form,
    edited,
    offeredCalendars,
    uploadApi,
    frame,
    errors,
    fold,
    /** Of a series, only this occurrence is edited. */
    isOneOfSeries: computed(
      () => edit !== undefined && editMode === 'onlyMe' && (form.orgRepeatType ?? 'noRepeat') !== 'noRepeat',
    ),
    isHidden: () => isGivenAsHidden(input),
    setCalendar,
    setTimes,
    // A cleared field gives null and leaves the start as it is.
    setStart: (time: number | null) => time && setTimes(withStart(form, time)),
    // A choice of repetition also ends the proposing of times.
    setRepeatChoice: (choice: RepeatChoice) => setTimes(repetitionOf(choice)),
  })
}

/** The controller of the appointment form. Its parts reach it through `useEventForm`. */
export const { open: useEventFormCtrl, use: useEventForm } = formCtrl(createCtrl)
