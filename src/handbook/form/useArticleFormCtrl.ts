import { computed, inject, provide, proxyRefs, reactive, shallowRef, type InjectionKey } from 'vue'
import { createFormUploads } from '@/common/form/formUploads'
import { ownInput } from '@/common/form/ownInput'
import { createTextMerger } from '@/common/form/templateText'
import { useFormFolds } from '@/common/form/useFormFolds'
import { useFormStart } from '@/common/form/useFormStart'
import { useFormTemplates, type FormTemplates } from '@/common/templates/form/useFormTemplates'
import { templatesEnabled } from '@/common/templates/kinds'
import { errorHandler } from '@/core/errors/errorHandler'
import { dequeueFiles } from '@/core/files/cameraQueue'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { usePostWriteLock } from '@/shell/form/postWriteLock'
import { useScreen } from '@/shell/screen/useScreen'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { toArticleDetail, type ArticleAnswer, type ArticleDetail } from '../article/articleAnswer'
import { hasPendingVersion, type WireArticle } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'
import { applyArticle, versionToEdit } from './model/applyArticle'
import { newArticleForm, type ArticleForm } from './model/articleForm'
import { approversOf, categoryInvalid } from './model/categoryRules'
import type { ArticleErrors } from './model/validate'
import { articleDraftSaver, useArticleSave } from './useArticleSave'

export type ArticleFold = 'accordionNotify' | 'accordionRights' | 'accordionReview' | 'accordionOptions'

/** What the member may have filled in before a template comes. */
const OWN_FIELDS = ['title', 'tags'] as const

const pathTo = (ID: number | null) => (ID && handbookCategories.getPath(ID)) || []
const defaultTemplateOf = (ID: number | null) => (ID && handbookCategories.findDefaultTemplateID(ID)) || null
/** The root of a handbook is no category to choose. */
const chosenCategory = (ID: number | null) => (pathTo(ID).length > 1 ? ID : null)

/** The address can ask for an article that says the same as others, in another language. */
function askedTranslation(): Partial<ArticleForm> {
  const [lang, langGroup] = [routeParams.get('lang'), routeParams.id('langGroup')]
  return { ...(lang && { lang }), ...(langGroup && { langGroup }) }
}

/** The folded part that hides an error. */
function foldOf({ recipientList, reviewSetting, selectReviewer, tags }: ArticleErrors) {
  if (recipientList) return 'accordionNotify'
  if (reviewSetting ?? selectReviewer) return 'accordionReview'
  return tags ? 'accordionOptions' : undefined
}

function createCtrl() {
  const editID = routeParams.id('articleID') ?? undefined
  const zubID = routeParams.id('zubID') ?? 0
  const canStart = editID !== undefined || zubID in zubs.get()

  const form: ArticleForm = reactive({ ...newArticleForm(zubID), ...askedTranslation() })
  const files = createFormUploads('article/attachement', { zubID })
  const folds = useFormFolds<ArticleFold>()
  const mergeText = createTextMerger()
  /** The article that is being edited. */
  const edited = shallowRef<{ detail: ArticleDetail; templateID: number; renewsLock: boolean }>()
  const storedCategory = () => chosenCategory(edited.value?.detail.article.categoryID ?? null)

  /** What the last template has put into the form. */
  let former: Partial<ArticleForm> = {}
  /** The member gives up their input for the next template, but not the category that brought it. */
  let isOverwriting = false

  function fill(detail: ArticleDetail, wire: WireArticle, transferID?: number): void {
    const { ID: articleID, categoryID } = detail.article
    const { attachementPoolID: poolId, attachements } = versionToEdit(detail)
    files.adopt({ articleID, poolId, transferID }, attachements, wire.type === 'TEMPLATE')

    const changes = applyArticle(detail, wire)
    const text = mergeText(isOverwriting ? '' : form.text, changes.text)
    const own = isOverwriting ? {} : ownInput(OWN_FIELDS, form, former, isFilled.value ? changes : {})
    const category = isOverwriting ? form.category : (chosenCategory(categoryID) ?? form.category)
    Object.assign(form, changes, own, { text, category }, askedTranslation())
    form.lang ||= zubs.get()[form.zubID]?.language ?? ''
    former = changes
  }

  const templates = useFormTemplates<ArticleAnswer>({
    kind: 'article',
    loader({ article: stored, ...answer }, { transfer }) {
      // A template of another zub knows nothing of this one's categories.
      const article = stored && transfer ? { ...stored, zubID, categoryID: 0 } : stored
      if (article) fill(toArticleDetail({ ...answer, article }), article, transfer?.ID)
    },
    prepareFiles: () => files.ticketFor({ isDraft: true }),
    submitForTemplate: articleDraftSaver(form, {
      isEdit: editID !== undefined,
      templates: (): FormTemplates => templates,
    }),
    draftFacts: () => ({ editedItem: editID, editedItemTemplateID: edited.value?.templateID }),
    isBusy: (): boolean => !isFilled.value || revision.value === 'closed' || save.isSaving.value,
  })

  async function startEdit(ID: number): Promise<void> {
    const answer = await handbooks.formAnswer(ID)
    const detail = toArticleDetail(answer)
    const wire = answer.article ?? { ID }
    fill(detail, wire)
    edited.value = { detail, templateID: toNumber(wire.templateID), renewsLock: wire.type === 'TEMPLATE' }
  }

  async function startNew(): Promise<void> {
    form.category ??= chosenCategory(routeParams.id('categoryID'))
    await templates.initTemplates(zubID, { templateID: defaultTemplateOf(form.category) })
  }

  const { start, isFilled } = useFormStart({
    async fill() {
      if (!canStart) await router.replace('/handbooks')
      else {
        await handbookCategories.load()
        await (editID ? startEdit(editID) : startNew())
      }
    },
    uploadApi: files.uploadApi,
    photos: editID || !canStart ? [] : dequeueFiles(),
  })

  /** Somebody else's proposal waits for its approval. Only approvers may still change it. */
  const revision = computed(() => {
    const { article, rights: may } = edited.value?.detail ?? {}
    const isOthers = article?.pendingVersion?.createrID !== user.get().ID
    if (!article || !hasPendingVersion(article) || !isOthers) return undefined
    return may?.approve || may?.administrate ? 'open' : 'closed'
  })

  const path = computed(() => pathTo(form.category))
  const save = useArticleSave(form, {
    ...{ editID, files, templates },
    // Whoever may edit an article may leave it where it is.
    categoryInvalid: () => form.category !== storedCategory() && categoryInvalid(path.value, form.zubID),
    hasChanged() {
      const { title, text } = edited.value?.detail.article.curentVersion ?? {}
      const isMoved = form.category !== null && form.category !== storedCategory()
      return form.title !== title || form.text !== text || isMoved || Boolean(files.uploadApi.value.ticket)
    },
    onInvalid: (errors, text) => folds.showErrors(foldOf(errors), text),
  })

  /** A category may bring a template of its own, which the member can start anew from. */
  async function setCategory(category: number | null): Promise<void> {
    const before = defaultTemplateOf(form.category)
    form.category = category
    const templateID = defaultTemplateOf(category)
    if (editID || !templateID || templateID === before || !templatesEnabled('article', form.zubID)) return
    const isSure = await askToConfirm({
      headline: t('Switch category', 'handbook'),
      text: t(
        'You have changed the category to another one that has a different default template. Do you want to load the content of this default template? Warning! In that case, all your inputs will be overwritten!',
        'templates',
      ),
      cancel: t('Keep inputs', 'handbook'),
      confirm: t('Overwrite inputs with default template', 'handbook'),
      danger: true,
    })
    if (!isSure) return
    isOverwriting = true
    await templates.switchTemplate(templateID).catch(errorHandler.errorMessageGenerator())
    isOverwriting = false
  }

  usePostWriteLock(() => {
    if (!edited.value || revision.value === 'closed') return undefined
    const { detail, renewsLock: renew } = edited.value
    const { ID: itemID, zubID: ofZub } = detail.article
    return { itemType: 'article', itemID, zubID: ofZub, isLocked: detail.isLocked, renew }
  })

  /** A new article can be written at once. An edit or a draft has to be read first. */
  const isShown = computed(
    () =>
      canStart &&
      (isFilled.value || !(editID ?? (templates.isEditingDraft || !handbookCategories.isResolved))),
  )

  useScreen(() => ({
    title: editID ? t('Edit article', 'handbook') : t('New article', 'handbook'),
    subTitle: zubs.getArray().length > 1 ? zubs.getName(form.zubID) : undefined,
    back: true,
    action: {
      title: t('Save', 'handbook'),
      run: save.submit,
      busy: save.isSaving.value,
      disabled: !isShown.value || revision.value === 'closed',
    },
  }))

  return proxyRefs({
    form,
    isEdit: editID !== undefined,
    revision,
    uploadApi: files.uploadApi,
    errors: save.errors,
    isUnchanged: save.isUnchanged,
    approvers: computed(() => approversOf(path.value)),
    setCategory,
    needsComment: save.needsComment,
    /** Whoever is told of an article's rights may change them. */
    hasAdministrationRight: computed(
      () =>
        Boolean(edited.value && form.rightChoice) || rights.hasAccess(form.zubID, 'handbook', 'administrate'),
    ),
    submit: save.submit,
    start,
    isShown,
    templates,
    fold: folds.fold,
  })
}

type ArticleFormCtrl = ReturnType<typeof createCtrl>

const KEY: InjectionKey<ArticleFormCtrl> = Symbol('article form')

/** The controller of the article form. Its parts reach it through `useArticleForm`. */
export function useArticleFormCtrl(): ArticleFormCtrl {
  const ctrl = createCtrl()
  provide(KEY, ctrl)
  return ctrl
}

export function useArticleForm(): ArticleFormCtrl {
  const ctrl = inject(KEY)
  if (!ctrl) throw new Error('A part of the article form stands outside of it')
  return ctrl
}
