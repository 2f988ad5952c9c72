import { computed, inject, provide, proxyRefs, reactive, shallowRef, watch, type InjectionKey } from 'vue'
import { createFormUploads } from '@/common/form/formUploads'
import { ownInput } from '@/common/form/ownInput'
import { createTextMerger } from '@/common/form/templateText'
import { useFormFolds } from '@/common/form/useFormFolds'
import { useFormStart } from '@/common/form/useFormStart'
import { useFormTemplates, type FormTemplates } from '@/common/templates/form/useFormTemplates'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { createOriginLink } from '@/common/uploads/origin'
import { dequeueFiles } from '@/core/files/cameraQueue'
import { userService } from '@/core/members/userService'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { rights } from '@/core/rights/rights'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { usePostWriteLock } from '@/shell/form/postWriteLock'
import { useIntent } from '@/shell/intents/useIntent'
import { useScreen } from '@/shell/screen/useScreen'
import { ideaCategories } from '../ideas/ideaCategories'
import { postKinds, type PostKind } from '../post/postKinds'
import { VISIBILITY } from '../post/postRecord'
import { postsApi, toPostDetail, type PostAnswer, type PostDetail } from '../post/postsApi'
import { postFormKinds } from './formKinds'
import { applyPost } from './model/applyPost'
import { newPostForm, type PostForm } from './model/postForm'
import { postDraftSaver, usePostSave } from './usePostSave'

/** What the member may have filled in before a template comes. */
const OWN_FIELDS = ['title', 'recipientList', 'tags', 'categoryName', 'additionalReaders'] as const

type PostFold = 'accordionPublish' | 'accordionValidity' | 'accordionReaders' | 'accordionOptions'

function createCtrl(kind: PostKind) {
  const facts = postFormKinds[kind]
  const intent = useIntent(routeParams.get('intentID'))
  const editID = routeParams.id('id') ?? undefined
  const zubID = intent?.infos.zubID ?? routeParams.id('zubID') ?? 0
  const canStart = Boolean(editID) || zubID in zubs.get()

  const form = reactive(newPostForm(zubID))
  const files = createFormUploads(`${postKinds[kind].base}/attachement`, { zubID })
  const attachOrigin = createOriginLink(() => intent?.infos.subject, files.uploadApi)
  const folds = useFormFolds<PostFold>()
  const mergeText = createTextMerger()
  /** The post that is being edited. */
  const edited = shallowRef<PostDetail>()

  const may = computed(() => ({
    createPrivateRight: rights.hasAccess(form.zubID, kind, 'private'),
    createLaterRight: edited.value?.rights.prepare ?? rights.hasAccess(form.zubID, kind, 'prepare'),
  }))

  let latestFill = 0
  /** What the last template has put into the form. */
  let former: Partial<PostForm> = {}

  async function fill({ post, attachements }: PostDetail, record?: TemplateRecord): Promise<void> {
    const attempt = ++latestFill
    const transfer = record?.transfer
    const changes = await applyPost(transfer ? { ...post, zubID } : post, { isNew: !editID, record })
    if (attempt !== latestFill) return
    const subject = { [facts.idField]: post.ID, poolId: post.attachementPoolID, transferID: transfer?.ID }
    files.adopt(subject, attachements, post.type === 'TEMPLATE')
    const text = mergeText(form.text, changes.text ?? '')
    const own = ownInput(OWN_FIELDS, form, former, isFilled.value ? changes : {})
    Object.assign(form, changes, own, { text })
    former = changes
    settleVisibility()
    if (isFilled.value) await attachOrigin()
  }

  const templates = useFormTemplates<PostAnswer>({
    kind,
    loader: (answer, record) => fill(toPostDetail(kind, answer), record),
    prepareFiles: () => files.ticketFor({ isDraft: true }),
    submitForTemplate: postDraftSaver(kind, form, {
      isEdit: Boolean(editID),
      templates: (): FormTemplates => templates,
    }),
    draftFacts: () => ({ editedItem: editID, editedItemTemplateID: edited.value?.post.templateID }),
    isBusy: (): boolean => !isFilled.value || save.isSaving.value,
  })

  /** A member who may not hide a post from others starts with one that is open to them. */
  function settleVisibility(): void {
    const isOpen = form.public >= VISIBILITY.public
    if (!editID && !isOpen && rights.isResolved && !may.value.createPrivateRight) form.public = facts.openTo
  }

  const loadCategories = () => (kind === 'idea' ? ideaCategories.load() : undefined)

  async function startEdit(ID: number): Promise<void> {
    const [detail] = await Promise.all([postsApi(kind).formDetail(ID), loadCategories()])
    await fill(detail, templates.isDraftEdit ? templates.lastSavedDraft.value : undefined)
    edited.value = detail
  }

  async function startNew(): Promise<void> {
    await loadCategories()
    const userID = routeParams.id('userID')
    const recipient = userID && (await userService.getUser(userID).catch(() => undefined))
    if (recipient && !form.recipientList.length) form.recipientList = [recipient]
    await templates.initTemplates(zubID)
    void attachOrigin()
  }

  const { start, isFilled } = useFormStart({
    async fill() {
      if (!canStart) await router.replace(postKinds[kind].path)
      else await (editID ? startEdit(editID) : startNew())
    },
    uploadApi: files.uploadApi,
    // The newest first.
    photos: editID || !canStart ? [] : dequeueFiles().reverse(),
  })

  const save = usePostSave(kind, form, {
    ...{ editID, files, templates, intent, whenLinked: attachOrigin },
    onInvalid: ({ publishTime }, text) =>
      folds.showErrors(publishTime ? 'accordionPublish' : undefined, text),
  })

  watch(() => [rights.isResolved, may.value.createPrivateRight], settleVisibility, { immediate: true })
  usePostWriteLock(
    () =>
      edited.value && {
        itemType: kind,
        itemID: edited.value.post.ID,
        zubID: edited.value.post.zubID,
        isLocked: edited.value.isLocked,
        renew: facts.renewsLock || edited.value.post.type === 'TEMPLATE',
      },
  )

  /** A new post can be written at once. An edit or a draft has to be read first, and an idea needs its categories. */
  const isShown = computed(() => {
    const waits = editID ?? (templates.isEditingDraft || (kind === 'idea' && !zubs.getAllIdeaCategories()))
    return canStart && (isFilled.value || !waits)
  })

  useScreen(() => ({
    title: facts.title(Boolean(editID)),
    subTitle: zubs.getArray().length > 1 ? zubs.getName(form.zubID) : undefined,
    back: true,
    action: {
      title: editID ? t('Save', 'news') : undefined,
      run: save.submit,
      busy: save.isSaving.value,
      disabled: !isShown.value,
    },
  }))

  return proxyRefs({
    kind,
    facts,
    form,
    may,
    isEdit: Boolean(editID),
    uploadApi: files.uploadApi,
    errors: save.errors,
    submit: save.submit,
    start,
    isShown,
    templates,
    fold: folds.fold,
  })
}

type PostFormCtrl = ReturnType<typeof createCtrl>

const KEY: InjectionKey<PostFormCtrl> = Symbol('post form')

/** The controller of the form for a news post, an idea or a handover. Its parts reach it through `usePostForm`. */
export function usePostFormCtrl(kind: PostKind): PostFormCtrl {
  const ctrl = createCtrl(kind)
  provide(KEY, ctrl)
  return ctrl
}

export function usePostForm(): PostFormCtrl {
  const ctrl = inject(KEY)
  if (!ctrl) throw new Error('A part of the post form stands outside of it')
  return ctrl
}
