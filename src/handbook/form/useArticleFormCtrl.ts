import { computed, inject, provide, proxyRefs, reactive, shallowRef, type InjectionKey } from 'vue'
import { createFormUploads } from '@/common/form/formUploads'
import { ownInput } from '@/common/form/ownInput'
import { createTextMerger } from '@/common/form/templateText'
import { useFormFolds } from '@/common/form/useFormFolds'
import { useFormStart } from '@/common/form/useFormStart'
import { useFormTemplates, type FormTemplates } from '@/common/templates/form/useFormTemplates'
import { errorHandler } from '@/core/errors/errorHandler'
import { dequeueFiles } from '@/core/files/cameraQueue'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { toFlag, toNumber } from '@/lib/wire'
import { usePostWriteLock } from '@/shell/form/postWriteLock'
import { useScreen } from '@/shell/screen/useScreen'
import { toArticleDetail, type ArticleAnswer, type ArticleDetail } from '../article/articleAnswer'
import { hasPendingVersion, type WireArticle } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'
import { applyArticle, versionToEdit } from './model/applyArticle'
import { newArticleForm, type ArticleForm } from './model/articleForm'
import type { ArticleErrors } from './model/validate'
import { chosenCategory, defaultTemplateOf, useArticleCategory } from './useArticleCategory'
import { articleDraftSaver, useArticleSave } from './useArticleSave'

type ArticleFold = 'accordionNotify' | 'accordionRights' | 'accordionReview' | 'accordionOptions'

/** What the member may have filled in before a template comes. */
const OWN_FIELDS = ['title', 'tags'] as const

interface Edited {
  detail: ArticleDetail
  templateID: number
  isLocked: boolean
  renewsLock: boolean
}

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

  const translation = askedTranslation()
  const form: ArticleForm = reactive({ ...newArticleForm(zubID), ...translation })
  const files = createFormUploads('article/attachement', { zubID })
  const folds = useFormFolds<ArticleFold>()
  const mergeText = createTextMerger()
  /** The article that is being edited. */
  const edited = shallowRef<Edited>()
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
    Object.assign(form, changes, own, { text, category }, translation)
    form.lang ||= zubs.get()[form.zubID]?.language ?? ''
    former = changes
  }

  const templates = useFormTemplates<ArticleAnswer>({
    kind: 'article',
    loader({ article: stored, ...answer }, { transfer }) {
      // A template of another zub knows nothing of this one's categories.
      const article = stored && transfer ? { ...stored, zubID, categoryID: 0 } : stored
      const detail = toArticleDetail({ ...answer, article })
      if (article) fill(detail, article, transfer?.ID)
    },
    prepareFiles: () => files.ticketFor({ isDraft: true }),
    submitForTemplate: articleDraftSaver(form, {
      isEdit: editID !== undefined,
      templates: (): FormTemplates => templates,
    }),
    draftFacts: () => ({ editedItem: editID, editedItemTemplateID: edited.value?.templateID }),
    isDirty: (): boolean => revision.value !== 'closed',
    isBusy: (): boolean => !isFilled.value || revision.value === 'closed' || save.isSaving.value,
  })

  async function startEdit(ID: number): Promise<void> {
    const [answer] = await Promise.all([handbooks.formAnswer(ID), handbookCategories.load()])
    const detail = toArticleDetail(answer)
    const wire = answer.article ?? { ID }
    fill(detail, wire)
    edited.value = {
      detail,
      templateID: toNumber(wire.templateID),
      isLocked: toFlag(answer.isLocked),
      renewsLock: wire.type === 'TEMPLATE',
    }
  }

  async function startNew(): Promise<void> {
    await handbookCategories.load()
    form.category ??= chosenCategory(routeParams.id('categoryID'))
    await templates.initTemplates(zubID, { templateID: defaultTemplateOf(form.category) })
  }

  async function startAnew(templateID: number): Promise<void> {
    isOverwriting = true
    await templates.switchTemplate(templateID).catch(errorHandler.errorMessage)
    isOverwriting = false
  }

  const { start, isFilled } = useFormStart({
    async fill() {
      if (!canStart) await router.replace('/handbooks')
      else await (editID ? startEdit(editID) : startNew())
    },
    uploadApi: files.uploadApi,
    photos: editID || !canStart ? [] : dequeueFiles(),
  })

  const mayAdministrate = computed(() => rights.hasAccess(form.zubID, 'handbook', 'administrate'))
  /** Somebody else's proposal waits for its approval. Only approvers may still change it. */
  const revision = computed(() => {
    const { article, rights: may } = edited.value?.detail ?? {}
    const isOthers = article?.pendingVersion?.createrID !== user.get().ID
    if (!article || !hasPendingVersion(article) || !isOthers) return undefined
    return may?.approve || mayAdministrate.value ? 'open' : 'closed'
  })

  const place = useArticleCategory(form, {
    stored: storedCategory,
    startAnew: editID ? undefined : startAnew,
  })
  const save = useArticleSave(form, {
    ...{ editID, files, templates },
    categoryInvalid: () => place.isCategoryInvalid.value,
    hasChanged() {
      const { title, text } = edited.value?.detail.article.curentVersion ?? {}
      const isMoved = form.category !== null && form.category !== storedCategory()
      return form.title !== title || form.text !== text || isMoved || Boolean(files.uploadApi.value.ticket)
    },
    onInvalid: (errors, text) => folds.showErrors(foldOf(errors), text),
  })

  usePostWriteLock(() => {
    if (!edited.value || revision.value === 'closed') return undefined
    const { detail, isLocked, renewsLock: renew } = edited.value
    const { ID: itemID, zubID: ofZub } = detail.article
    return { itemType: 'article', itemID, zubID: ofZub, isLocked, renew }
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
    action:
      revision.value === 'closed'
        ? undefined
        : {
            title: t('Save', 'handbook'),
            run: save.submit,
            busy: save.isSaving.value,
            disabled: !isShown.value,
          },
  }))

  return proxyRefs({
    form,
    isEdit: editID !== undefined,
    revision,
    uploadApi: files.uploadApi,
    errors: save.errors,
    isUnchanged: save.isUnchanged,
    approvers: place.approvers,
    isCategoryInvalid: place.isCategoryInvalid,
    setCategory: place.setCategory,
    needsComment: save.needsComment,
    /** Whoever is told of an article's rights may change them. */
    hasAdministrationRight: computed(
      () => mayAdministrate.value || Boolean(edited.value && form.rightChoice),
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
