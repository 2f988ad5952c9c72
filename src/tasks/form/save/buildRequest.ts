/*
 * Turns a filled-in form and its kind into the nested body that a save posts, with a helper for
 * each larger section. The form's own fields and the facts of this one save arrive merged as a
 * `PreparedForm`. The time options are worked out first, since the repeat type they come out with
 * decides which edit mode `editOptions` sends. The kind picks the sections: appointments go
 * without escalations and publication, and custom fields go with a "REPAIR" alone.
 */
import { recordOf } from '@/lib/collections/recordOf'
import { recipientsToJson } from '@/shell/recipients/recipientSet'
import { formulateCustomFieldsValues } from '../../fields/dataTypes/customFields'
import { toFieldValues } from '../../fields/fieldValues'
import { escalationTypeIn, escalationTypesOf } from '../model/escalations'
import { freeTextOf, lastNodeID } from '../model/entries'
import { NOTIFICATION_FLAGS, VISIBILITY, type TaskFormRecord } from '../model/formRecord'
import { isTaskKind } from '../model/kindTable'
import { hasMoreThanOneRecipient } from '../model/typeDefaults'
import { appointmentOptions, deadlineOptions, instant, type AppointmentTimes } from './timeOptions'

/** The form with what only one save knows. The calendar saves its appointments this way too, as the kind "EVENT". */
export interface PreparedForm extends TaskFormRecord, Partial<AppointmentTimes> {
  ticket?: string | null
  templateID?: number
  dataTypeID?: number
  /**
   * `saveDraft` sets this together with `isDraft`. This one changes the stored kind, while
   * `isDraft` also keeps escalation rules that have nothing to count from yet.
   */
  isTemplate?: boolean
  isDraft?: boolean
  silent?: boolean
  calendarID?: number
  participation?: boolean
  notificationType?: string
  remindSubscriber?: string
}

/** The server expects a switch that is off, and an ID of 0, to be left out. */
const ifSet = <Value>(value: Value) => (value ? value : undefined)

export const takesDeadline = (kind: string) => isTaskKind(kind) || kind === 'REPAIR'

function storedKind(kind: string, isTemplate?: boolean): string | undefined {
  if (kind === 'EVENT') return isTemplate ? 'CALENDAR_TEMPLATE' : undefined
  return isTemplate ? `${kind === 'TODO' ? 'TASK' : kind}_TEMPLATE` : kind
}

function editOptions(form: PreparedForm, kind: string, repeatType: string | undefined) {
  // Both conditions are needed: in another mode `becomeCreater` still goes out, but a member left
  // over in `newCreater` does not.
  const handsOver = form.selectCreater && form.newCreaterMode === 'select'
  // Only an item that stays a single one with a date can be changed as "this occurrence".
  const becomesSeries = form.orgRepeatType === 'noRepeat' && repeatType !== 'noRepeat'
  // With the deadline taken off, `repeatType` is `undefined`, which also differs from 'noRepeat':
  // an item that was a single one then goes out as 'future', even if the form's mode is 'onlyMe'.
  // Outside of an edit, `taskID` is 0 and `dayID` is left out.
  return {
    taskID: form.editMode ? form.taskID : 0,
    dayID: form.editMode ? form.dayID : undefined,
    editMode: becomesSeries ? 'future' : ifSet(form.editMode),
    becomeCreater: ifSet(form.selectCreater),
    newCreaterID: handsOver ? form.newCreater[0]?.ID : undefined,
    type: storedKind(kind, form.isTemplate),
    sendCreateNotification: form.sendCreateNotification,
  }
}

/**
 * Spreading a switch that is off adds no keys, so a step and a type left over in the form are not
 * sent without their switch.
 */
function completionWindow(form: PreparedForm) {
  const { completeEarly, completeEarlyStep, completeEarlyType } = form
  const { completeSubsequently, completeSubsequentlyStep, completeSubsequentlyType } = form
  return {
    ...(completeEarly && { completeEarly, completeEarlyStep, completeEarlyType }),
    ...(completeSubsequently && { completeSubsequently, completeSubsequentlyStep, completeSubsequentlyType }),
  }
}

function publicationOf({ publishTime, newCreateTime }: PreparedForm) {
  // A date left over from an earlier choice is not sent, and 'datetime' without a date sends
  // `publishTime` alone.
  const isPlanned = publishTime === 'datetime' && newCreateTime
  return { publishTime, publishDate: isPlanned ? instant(newCreateTime) : undefined }
}

/**
 * `isPublic` is capped at `VISIBILITY.public`; that a form is at `VISIBILITY.everyone` is passed
 * on with the recipients in `buildRequest` instead. The condition for 'noDeadline' has to match
 * the one in `timeOptionsOf`, or the type would contradict the times sent beside it.
 */
function basicData(form: PreparedForm, kind: string) {
  return {
    head: form.headline,
    text: form.body,
    zubID: form.zubID,
    notifyType: form.notificationType,
    templateID: ifSet(form.templateID),
    isDraft: form.isDraft ?? false,
    includeInAnalytics: ifSet(form.includeInAnalytics),
    priority: ifSet(form.priority),
    calendarID: ifSet(form.calendarID),
    notificationConfig: recordOf(NOTIFICATION_FLAGS, (flag) => Number(form.notificationConfig[flag])),
    tags: form.tags.map(({ text }) => text).join(','),
    category: freeTextOf(form.category),
    categoryID: lastNodeID(form.category),
    location: freeTextOf(form.location),
    locationID: lastNodeID(form.location),
    ticket: ifSet(form.ticket),
    isPublic: Math.min(form.public, VISIBILITY.public),
    ...(kind !== 'EVENT' && publicationOf(form)),
    ...(takesDeadline(kind) && { deadlineType: form.deadlineOption === 'none' ? 'noDeadline' : 'deadline' }),
    additionalFields: form.additionalFields.length ? toFieldValues(form.additionalFields) : undefined,
    ...(isTaskKind(kind) && completionWindow(form)),
    assetID: kind === 'REPAIR' ? form.asset?.ID : undefined,
  }
}

function stateOptions(form: PreparedForm, kind: string) {
  // One entry in the list is not enough, as `hasMoreThanOneRecipient` has to deny it as well. With
  // an empty list the form's own `taskType` stands.
  const isForOneMember = form.recipientList.length === 1 && !hasMoreThanOneRecipient(form)
  const finishType = isForOneMember ? 'one' : form.taskType
  if (kind === 'EVENT')
    return { finishType, participation: form.participation, recipientEdit: form.recipientEdit }
  return {
    finishType,
    needsAcception: form.needsAcception,
    needsEvaluation: form.needsEval,
    needsResult: form.needsResult,
    recipientEdit: form.recipientEdit,
    recipientDiscard: form.recipientDiscard,
    allowReopen: form.allowReopen,
    privateResult: ifSet(form.privateResult),
  }
}

function escalations(form: PreparedForm) {
  const { editMode, notOverwriteEscalation, originalEscalationSettings, escalationSettings } = form
  // What is new has none to keep, such as the draft of an edit.
  const kept = editMode && notOverwriteEscalation ? originalEscalationSettings : undefined
  // Nobody sees a rule that has nothing to count from. A draft keeps it for when it has.
  const isInUse = form.isDraft || escalationTypesOf(form).length > 0
  // An empty list of original rules is still kept, since `??` gives way only to a missing one.
  // Kept rules retain their type, while the others have theirs fitted to the form by
  // `escalationTypeIn`. Other recipients are emptied in either case when `toOthers` is off.
  return {
    ignoreEscalationData: kept && true,
    escalationSettings: (kept ?? (isInUse ? escalationSettings : [])).map((rule) => ({
      ...rule,
      escalationType: kept ? rule.escalationType : escalationTypeIn(form, rule.escalationType),
      otherRecipients: recipientsToJson(rule.toOthers ? rule.otherRecipients : []),
    })),
  }
}

function customData({ dataTypeID, customFields }: PreparedForm) {
  // Fields that could not be read are not sent as none: that would erase their values.
  const isUnknown = dataTypeID && !customFields.length
  // With a `dataTypeID` of 4 and no fields, the values are left out; without a `dataTypeID`, the
  // same empty list is sent as the values, beside an empty ID.
  return {
    dataTypeID: dataTypeID ?? '',
    customFieldsValues: isUnknown ? undefined : formulateCustomFieldsValues(customFields),
  }
}

function timeOptionsOf(form: PreparedForm, kind: string): { repeatType?: string } {
  if (kind === 'EVENT') return appointmentOptions(form)
  // The empty object leaves `repeatType` undefined, which `editOptions` relies on to notice a
  // single item that has lost its date.
  return takesDeadline(kind) && form.deadlineOption !== 'none' ? deadlineOptions(form) : {}
}

/** The body of a save. Keys that are `undefined` do not reach the wire. */
export function buildRequest(form: PreparedForm, kind: string) {
  const timeOptions = timeOptionsOf(form, kind)
  return {
    silent: ifSet(form.silent),
    ...(kind !== 'EVENT' && escalations(form)),
    stateOptions: stateOptions(form, kind),
    editOptions: editOptions(form, kind, timeOptions.repeatType),
    timeOptions,
    notificationOptions: {
      role: {
        CREATER: form.remindCreater,
        RECIPIENTS: form.remindRecipients,
        SUBSCRIBER: form.remindSubscriber,
      },
    },
    basicData: basicData(form, kind),
    recipients: recipientsToJson(form.recipientList, form.public === VISIBILITY.everyone),
    observers: recipientsToJson(form.observers),
    ...(kind === 'REPAIR' && customData(form)),
  }
}
