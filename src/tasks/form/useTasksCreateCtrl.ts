/*
 * Joins the kept form model with the reading, checking and saving of an item, and hands the
 * sections one flat object to work with. A read item passes through `adopt` into the form and into
 * `stored`, from which the further fields of its type follow. Saving goes through `familySave`,
 * which gets those fields from `ofType`, while `catchUpBeside` brings in what others have stored
 * since. The rules for type and schedule change the same `form` object.
 */
import { proxyRefs, shallowRef, watch } from 'vue'
import { formCtrl } from '@/common/form/formCtrl'
import type { ItemKey } from '@/common/form/item/itemKey'
import { useFormErrors } from '@/common/form/useFormErrors'
import { useItemForm } from '@/common/form/item/useItemForm'
import { useItemSave, type SavedItem } from '@/common/form/item/useItemSave'
import { useKeptInput } from '@/common/form/useKeptInput'
import { getDateTimeText } from '@/core/dates/dateTexts'
import { unlessRefused } from '@/core/http/refusals'
import { routeParams } from '@/core/navigation/routeParams'
import { rights } from '@/core/rights/rights'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { toFlag } from '@/lib/wire'
import { getAreaURL } from '@/shell/items/areaUrl'
import { useIntent } from '@/shell/intents/useIntent'
import { kindWordOf } from '../item/kinds'
import { isRepeating, keyOf, type TaskRecord } from '../item/taskRecord'
import { tasksApi, toDetail, type DetailAnswer, type TaskDetail } from '../item/tasksApi'
import { originOf } from './intents/honourIntent'
import { escalationsOf } from './model/applyItem'
import { placeTextOf } from './model/entries'
import { isBuiltInKind } from './model/kindTable'
import { repetitionDays } from './model/schedule'
import { validate, type FormErrors } from './model/validate'
import { takesDeadline } from './save/buildRequest'
import { familySave } from './save/familySave'
import { newestItems } from './save/newestItems'
import { familyRefusals, showSaveFailure } from './save/saveFailure'
import { createForm } from './state/createForm'
import { readFormParams } from './state/formParams'
import { useCustomFields } from './state/useCustomFields'

type SectionName =
  | 'accordionDeadline'
  | 'accordionRemind'
  | 'accordionOptional'
  | 'accordionObservers'
  | 'accordionNotifications'
  | 'accordionEscalation'

function createCtrl() {
  const create = () => {
    const intent = useIntent(routeParams.get('intentID'))
    return { intent, ...createForm(readFormParams(intent?.infos)) }
  }
  const record = useKeptInput(create, { isRead: routeParams.id('taskID') !== null })
  const { intent, state, types, schedule, attachments, input, filler } = record
  const { params, form, kind, may } = state

  // With a tool in the address, the form's type must have a tool and the zub must have one under
  // that very key. A zub whose only `TOOL1` is `praise` does not open `complaints`.
  const isKnown = params.toolName
    ? kind.value.tool !== undefined && zubs.getTmToolByKey(params.toolName, form.zubID) !== undefined
    : kind.value.tool !== undefined || isBuiltInKind(form.type)
  // Worked out once, at the start. A new item needs a zub that the user has; an edit is let
  // through without that check.
  const canStart = isKnown && (params.edit !== undefined || form.zubID in zubs.get())

  // Empty until an item has been adopted. It is shallow, so only replacing the whole record is
  // noticed, not a change inside it.
  const stored = shallowRef<TaskRecord>()
  const customFields = useCustomFields(state, input, stored)
  // A function, so that checking and saving each get the fields as they are at that moment.
  const ofType = () => ({
    dataTypeID: customFields.dataTypeID.value,
    customFields: customFields.fields.value,
  })

  const saving = familySave({
    form,
    tool: () => kind.value.tool,
    further: ofType,
    api: tasksApi,
    refOf: (event) => ({
      ...keyOf(event),
      itemType: kindWordOf(event),
      fromCreate: params.edit ? 'edit' : 'create',
    }),
    draftOptions() {
      const { remindRecipients, remindCreater, notOverwriteEscalation, publishTime, newCreateTime } = form
      // An edited item may come out before its draft is continued.
      const isPlannedHere =
        !params.edit || input.hasChanged('publishTime') || input.hasChanged('newCreateTime')
      // Spreading `false` adds nothing, so an edit that changed neither time leaves both keys out
      // altogether.
      return {
        ...{ remindRecipients, remindCreater, notOverwriteEscalation },
        ...(isPlannedHere && { publishTime, newCreateTime }),
      }
    },
  })

  // Gives a reading the same shape as a save, which is why it can stand in for `save` in a walk
  // setup.
  async function readSaved({ ID = 0, dayID = 0 }: Partial<ItemKey> = {}): Promise<SavedItem> {
    const { event } = await tasksApi.detail({ taskID: ID, dayID }, { background: true })
    return saving.toSaved(event)
  }

  const { errors, fold, check } = useFormErrors<keyof FormErrors, SectionName>({
    form,
    // The obstacle is spread last and replaces a `fields` error from `validate`: fields that could
    // not be loaded cannot be judged one by one.
    validate: () =>
      params.isWalkSetup
        ? {}
        : {
            ...validate({ ...form, ...ofType() }, state.demands.value),
            ...(customFields.obstacle() && { fields: customFields.obstacle() }),
          },
    invalidText: customFields.obstacle,
    part: { check: attachments.checkChecklist, isBad: attachments.isChecklistBad },
    // One section opens at most. With errors in both publish time and deadline it is
    // `accordionOptional`; an error in neither, nor in `repeatEnd`, opens none.
    foldOf: ({ publishTime, deadline, repeatEnd }) =>
      publishTime ? 'accordionOptional' : deadline || repeatEnd ? 'accordionDeadline' : undefined,
    refusals: familyRefusals,
    tellFailure: (failure) => showSaveFailure(failure, form.type),
  })

  const item = useItemForm<DetailAnswer, TaskDetail>({
    check,
    intent,
    canStart,
    toDetail,
    fieldsOf: filler.fieldsOf,
    adopt(detail, source) {
      filler.adopt(detail, source)
      // Sets off the further fields: their data type and pool are worked out from this record.
      stored.value = detail.event
    },
    // Takes in what lies outside the plain form fields: files, escalations and further fields.
    // Escalations are replaced only where the item keeps its own; otherwise those in the form
    // stay. The promise is returned so that the caller can wait for the further fields.
    catchUpBeside({ event }) {
      input.fill(() => {
        attachments.catchUp(event)
        // The draft of an edit knows only those of its own.
        if (form.notOverwriteEscalation) Object.assign(form, escalationsOf(event))
      })
      return customFields.catchUp(event)
    },
    record,
    edit: params.edit && { ID: params.edit.key.taskID, dayID: params.edit.key.dayID },
    origin: () => intent && originOf(intent.infos, form.type),
    kind: () => (params.isWalkSetup ? undefined : kind.value.templateKind),
    listPath: () => (canStart ? getAreaURL(kindWordOf({ type: form.type, dayID: 0 })) : '/home'),

    preset: filler.startNew,
    templateChoice: () => ({ templateID: params.useTemplateID }),
    async read({ ID, dayID = 0 }) {
      // Those of the address's kind, which are nearly always those of the item.
      void filler.readTrees()
      // Has to come before the `await` below, so that values and item are asked for in one round.
      customFields.askForNewest()
      const detail = await tasksApi.detail({ taskID: ID, dayID })
      // Now the item itself says which trees it needs. They are awaited, so that they are there
      // when it is put into the form.
      await filler.readTrees(detail.event)
      return detail
    },
    // Finds the days that have been added since the item was read. With 0 and 1 known and 0, 1 and
    // 2 stored now, it gives 2. Without an answer it gives an empty list.
    async otherDays({ ID }) {
      const next = await unlessRefused(tasksApi.detail({ taskID: ID, dayID: 0 }, { background: true }))
      const daysOf = (event?: TaskRecord) =>
        event ? [event, ...event.repeats].map(({ dayID }) => dayID) : []
      // `edited` is declared further down, so this must not run before `useItemForm` has returned.
      const known = daysOf(edited.value?.event)
      return daysOf(next?.event).filter((dayID) => !known.includes(dayID))
    },
    about: ({ event, isLocked }) => ({
      itemType: 'task',
      itemID: event.taskID,
      dayID: event.dayID,
      eventID: event.eventID,
      isOnly: !isRepeating(event),
      zubID: event.zubID,
      isLocked: toFlag(isLocked),
      renew: !kind.value.isTask || event.isTemplate,
      templateID: event.templateID,
    }),

    saveDraft: saving.saveDraft,
    // The days worked out here are spread last and win over those in the form.
    draftModel: () => ({ ...form, ...repetitionDays(form) }),
    storedFiles: saving.storedFiles,
  })
  const { frame, edited } = item

  const submit = useItemSave(item, {
    // The second title is for an edit, the first for a new item.
    title: () => tKey(kind.value.titles[params.edit ? 1 : 0], kind.value.tool ? 'tmTool' : 'tasks'),
    saveText: () => params.edit && t('Save', 'tasks'),
    // The tags have been stored with the checklist. Nothing else of the walk is sent, since that would undo
    // what others have changed.
    save: params.isWalkSetup ? readSaved : saving.save,
    readSaved,
    // The deadline is named only if the type takes one, it is switched on and a time is set.
    details: () => [
      placeTextOf(form.location),
      takesDeadline(form.type) &&
        form.deadlineOption !== 'none' &&
        form.deadline &&
        getDateTimeText(form.deadline),
    ],
    newest: () => newestItems(kind.value.tool, saving.toSaved),
  })

  // The hotel may also close a type while the form is open.
  const demanded = () =>
    [rights.isResolved, may.value.allowNotPublic, may.value.allowCreateOthers, types.isHidden()].join()
  // Joined into one string, the four values set off `enforce` only when one of them really
  // changes. Rights that arrive late are enforced this way too.
  watch(demanded, input.enforce)

  /** Turns a task into a walk or an inspection, for good. */
  function addChecklist(type: 'WALK' | 'INSPECTION'): void {
    // Comes first, so that the checklist and the deadline are set up under the new type.
    form.type = type
    attachments.renewChecklist()
    schedule.setHasDeadline(true)
  }

  // Unwraps refs on the first level only. That is why `customFields` gets a wrapper of its own,
  // while refs inside `frame` still need `.value`.
  return proxyRefs({
    form,
    params,
    kind,
    may,
    edited,
    frame,
    errors,
    submit,
    fold,
    demands: state.demands,
    dispatcher: state.dispatcher,

    uploadApi: attachments.uploadApi,
    checklistApi: attachments.checklistApi,
    setHasChecklist: attachments.setHasChecklist,
    addChecklist,
    customFields: proxyRefs(customFields),

    setCategory: types.setCategory,
    setLocation: types.setLocation,
    setAsset: types.setAsset,
    setToolFields: types.setToolFields,

    isHidden: types.isHidden,
    setReach: types.setReach,

    escalationTypes: schedule.escalationTypes,
    setHasDeadline: schedule.setHasDeadline,
    setDeadline: schedule.setDeadline,
    setSchedule: schedule.setSchedule,
    setUseRepeats: schedule.setUseRepeats,
    setRepeatChoice: schedule.setRepeatChoice,
    addEscalationSetting: schedule.addEscalationSetting,
    setKeepEscalations: schedule.setKeepEscalations,
  })
}

export type TaskForm = ReturnType<typeof createCtrl>

/** The controller of the create and edit form. Its sections reach it through `useTaskForm`. */
export const { open: useTasksCreateCtrl, use: useTaskForm } = formCtrl(createCtrl)
