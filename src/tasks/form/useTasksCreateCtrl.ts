import { computed, inject, provide, proxyRefs, shallowRef, watch, type InjectionKey } from 'vue'
import { useFormStart } from '@/common/form/useFormStart'
import { useFormTemplates } from '@/common/templates/form/useFormTemplates'
import { createOriginLink } from '@/common/uploads/origin'
import { dequeueFiles } from '@/core/files/cameraQueue'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { toFlag } from '@/lib/wire'
import { usePostWriteLock } from '@/shell/form/postWriteLock'
import { useIntent } from '@/shell/intents/useIntent'
import { useScreen } from '@/shell/screen/useScreen'
import type { TaskKey } from '../item/taskRecord'
import { tasksApi, toDetail, type DetailAnswer, type TaskDetail } from '../item/tasksApi'
import { originOf } from './intents/honourIntent'
import { isBuiltInKind } from './model/kindTable'
import { draftSaver, useTaskSave } from './save/useTaskSave'
import { readFormParams } from './state/formParams'
import { useCustomFields } from './state/useCustomFields'
import { useKeptForm } from './state/useKeptForm'
import { useSections } from './state/useSections'

function createCtrl() {
  const intent = useIntent(routeParams.get('intentID'))
  const params = readFormParams(intent?.infos)
  const { state, recipients, types, schedule, attachments, filler, isResumed, isGivingWay } =
    useKeptForm(params)
  const { form, kind, may } = state
  const sections = useSections()

  /** The item that is being edited. */
  const edited = shallowRef<TaskDetail>()
  const customFields = useCustomFields(state, () => edited.value?.event)

  const attachOrigin = createOriginLink(
    () => intent && originOf(intent.infos, form.type),
    attachments.uploadApi,
  )

  const templates = useFormTemplates<DetailAnswer>({
    kind: () => (params.edit && !edited.value ? undefined : kind.value.templateKind),
    async loader(answer, record) {
      filler.applyOverInput(toDetail(answer), record, isFilled.value)
      schedule.settleEscalations()
      if (isFilled.value) await attachOrigin()
    },
    prepareFiles: () => attachments.prepare(true),
    submitForTemplate: draftSaver(state),
    draftFacts: () => ({
      tmObject: form,
      editedItem: params.edit?.key,
      editedItemTemplateID: edited.value?.event.templateID,
    }),
    isDirty: () => !isGivingWay(),
    isBusy: (): boolean => !isFilled.value || save.isSaving.value,
  })

  const save = useTaskSave(state, {
    attachments,
    templates,
    intent,
    whenLinked: () => Promise.all([filler.whenAssetPreset(), attachOrigin()]),
    dataTypeID: () => customFields.dataTypeID.value,
    onInvalid: sections.showErrors,
  })

  async function startEdit(key: TaskKey): Promise<void> {
    const detail = await tasksApi.detail(key)
    await filler.prepareFor(detail.event)
    edited.value = detail
    if (!isResumed) filler.apply(detail, templates.isDraftEdit ? templates.lastSavedDraft.value : undefined)
  }

  async function startNew(): Promise<void> {
    await filler.startNew()
    await templates.initTemplates(form.zubID, { templateID: params.useTemplateID })
    void attachOrigin()
  }

  const isKnown = params.toolName
    ? kind.value.tool !== undefined && zubs.getTmToolByKey(params.toolName, form.zubID) !== undefined
    : kind.value.tool !== undefined || isBuiltInKind(form.type)
  const canStart = isKnown && (params.edit !== undefined || form.zubID in zubs.get())

  const { start, isFilled } = useFormStart({
    async fill() {
      if (!canStart) await router.replace('/home')
      else if (params.edit) await startEdit(params.edit.key)
      else if (!isResumed) await startNew()
    },
    uploadApi: attachments.uploadApi,
    photos: params.edit ? [] : dequeueFiles(),
  })

  /** A new item can be written at once; an edit or a draft has nothing to show until it is read. */
  const isShown = computed(() => canStart && (isFilled.value || !(params.edit ?? templates.isEditingDraft)))
  const title = computed(() => tKey(kind.value.titles[params.edit ? 1 : 0], kind.value.tool ? 'tmTool' : 'tasks'))

  watch(() => [may.value.allowNotPublic, may.value.allowCreateOthers].join(), recipients.enforceRights)
  usePostWriteLock(
    () =>
      edited.value && {
        itemType: 'task',
        itemID: edited.value.event.taskID,
        zubID: edited.value.event.zubID,
        isLocked: toFlag(edited.value.isLocked),
        renew: !kind.value.isTask || edited.value.event.isTemplate,
      },
  )

  useScreen(() => ({
    title: title.value,
    subTitle: zubs.getArray().length > 1 ? zubs.getName(form.zubID) : undefined,
    back: true,
    action: {
      title: params.edit && t('Save', 'tasks'),
      run: save.submit,
      busy: save.isSaving.value,
      disabled: !isShown.value,
    },
  }))

  /** Turns a task into a walk or an inspection, for good. */
  function addChecklist(type: 'WALK' | 'INSPECTION'): void {
    form.type = type
    attachments.renewChecklist()
    schedule.setHasDeadline(true)
  }

  return proxyRefs({
    form,
    params,
    kind,
    may,
    demands: state.demands,
    dispatcher: state.dispatcher,
    edited,
    start,
    isShown,

    errors: save.errors,
    formchecked: save.formchecked,
    submit: save.submit,
    fold: sections.fold,

    uploadApi: attachments.uploadApi,
    checklistApi: attachments.checklistApi,
    setHasChecklist: attachments.setHasChecklist,
    addChecklist,
    templates,
    customFields: proxyRefs(customFields),

    setCategory: types.setCategory,
    setLocation: types.setLocation,
    setHeadline: types.setHeadline,
    setAsset: types.setAsset,
    setToolFields: types.setToolFields,

    setRecipients: recipients.setRecipients,
    setTaskType: recipients.setTaskType,
    setVisibility: recipients.setVisibility,
    optionChanged: recipients.optionChanged,

    escalationTypes: schedule.escalationTypes,
    setHasDeadline: schedule.setHasDeadline,
    setDeadline: schedule.setDeadline,
    setUseRepeats: schedule.setUseRepeats,
    setRepeatChoice: schedule.setRepeatChoice,
    toggleWeekday: schedule.toggleWeekday,
    addEscalationSetting: schedule.addEscalationSetting,
    setKeepEscalations: schedule.setKeepEscalations,
  })
}

export type TaskForm = ReturnType<typeof createCtrl>

const KEY: InjectionKey<TaskForm> = Symbol('task form')

/** The controller of the create and edit form. Its sections reach it through `useTaskForm`. */
export function useTasksCreateCtrl(): TaskForm {
  const ctrl = createCtrl()
  provide(KEY, ctrl)
  return ctrl
}

export function useTaskForm(): TaskForm {
  const ctrl = inject(KEY)
  if (!ctrl) throw new Error('A section of the task form stands outside of it')
  return ctrl
}
