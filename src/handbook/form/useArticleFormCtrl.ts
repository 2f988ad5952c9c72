/*
 * Builds the state and the actions of the article form, for a new article as well as a stored one.
 * The address decides which: with an `articleID` the article is read, turned into a `Stored`, and
 * passed through `fieldsOf` into the form and through `adopt` to the uploads. A submit first
 * validates, then asks the questions of `useSaveQuestions`, and only then saves. The parts need
 * each other, so several callbacks use `place`, `questions` or `needsComment`, which are declared
 * further down; they must not run before `createCtrl` has reached those lines.
 */
import { computed, proxyRefs, reactive } from 'vue'
import { createFormRecord } from '@/common/form/item/formRecord'
import { formCtrl } from '@/common/form/formCtrl'
import { tooLongIn, useFormErrors } from '@/common/form/useFormErrors'
import { useItemForm } from '@/common/form/item/useItemForm'
import { useItemSave } from '@/common/form/item/useItemSave'
import { useKeptInput } from '@/common/form/useKeptInput'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { routeParams } from '@/core/navigation/routeParams'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { toFlag, toNumber } from '@/lib/wire'
import { toArticleDetail, type ArticleAnswer, type ArticleDetail } from '../article/articleAnswer'
import { hasPendingVersion, type WireArticle } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'
import { applyArticle, versionToEdit } from './model/applyArticle'
import { newArticleForm, type ArticleForm } from './model/articleForm'
import { articleInWords } from './model/inWords'
import { validateArticle, type ArticleErrors } from './model/validate'
import { newestArticles, newestVersions, saveArticle, saveArticleDraft, toSaved } from './saveArticle'
import { categoryOf, chosenCategory, defaultTemplateOf, useArticleCategory } from './useArticleCategory'
import { useSaveQuestions } from './useSaveQuestions'

type ArticleFold = 'accordionNotify' | 'accordionRights' | 'accordionReview' | 'accordionOptions'

/**
 * An article as the form works with it: `detail` is derived from `wire`, so a field changed for
 * the form has to be changed in `wire` first.
 */
interface Stored {
  detail: ArticleDetail
  /** Holds the settings, too. */
  wire: WireArticle
  isLocked: boolean
}

/** The address can ask for an article that says the same as others, in another language. */
function askedTranslation(): Partial<ArticleForm> {
  // Missing parameters are left out instead of set to null, so spreading the result never wipes
  // the language that a form already has.
  const [lang, langGroup] = [routeParams.get('lang'), routeParams.id('langGroup')]
  return { ...(lang && { lang }), ...(langGroup && { langGroup }) }
}

/** The folded part that hides an error. */
function foldOf({ recipientList, reviewSetting, selectReviewer, tags }: ArticleErrors) {
  // With errors in several parts the first match wins: recipients, then review, then tags. Errors
  // outside these parts, such as a missing title, unfold nothing.
  if (recipientList) return 'accordionNotify'
  if (reviewSetting ?? selectReviewer) return 'accordionReview'
  return tags ? 'accordionOptions' : undefined
}

/** A template of another zub knows nothing of this one's categories. */
function toStored(
  { article, ...answer }: ArticleAnswer,
  zubID: number,
  transfer?: TemplateRecord['transfer'],
): Stored {
  // Category 0 has no path, and `categoryOf` turns it into null, so a transferred template leaves
  // the category unset.
  const wire = article && transfer ? { ...article, zubID, categoryID: 0 } : article
  const detail = toArticleDetail({ ...answer, article: wire })
  return { detail, wire: wire ?? { ID: detail.article.ID }, isLocked: toFlag(answer.isLocked) }
}

function createCtrl() {
  const editID = routeParams.id('articleID') ?? undefined
  const isEdit = editID !== undefined
  // An address that names no zub gives 0. For a stored article the real zub arrives with the
  // fields that `fieldsOf` returns.
  const zubID = routeParams.id('zubID') ?? 0
  const translation = askedTranslation()
  const create = () =>
    createFormRecord<ArticleForm>(reactive({ ...newArticleForm(zubID), ...translation }), {
      uploadBase: 'article/attachement',
      inWords: articleInWords,
      text: 'text',
    })
  const record = useKeptInput(create, { isRead: isEdit })
  const { form, input, uploadApi } = record

  // Computed from the form's zub and not from the address, so it follows once a stored article has
  // filled in its own zub.
  const mayAdministrate = computed(() => rights.hasAccess(form.zubID, 'handbook', 'administrate'))

  /** Somebody else's proposal waits for its approval. Only approvers may still change it. */
  function revisionOf({ detail: { article, rights: may } }: Stored): 'open' | 'closed' | undefined {
    // Also true when nothing is pending, since undefined differs from the member's ID. The result
    // therefore counts only together with `hasPendingVersion`.
    const isOthers = article.pendingVersion?.createrID !== user.get().ID
    if (!hasPendingVersion(article) || !isOthers) return undefined
    return may.approve || may.administrate || mayAdministrate.value ? 'open' : 'closed'
  }

  /** What the member gives up for the next template, but for the category that has brought it. */
  let givenUp: ReturnType<typeof input.mark> | undefined

  function fieldsOf({ detail, wire }: Stored, source?: TemplateRecord) {
    const changes = applyArticle(detail, wire, source)
    // While a template replaces the input, the category of its article is ignored: a member who
    // chose 62 stays there although the template's article lies in 60.
    const stored = givenUp ? null : categoryOf(detail.article)
    // The input is dropped only here, where the template's article has already been read and can
    // take its place.
    if (givenUp) input.forget(givenUp)
    // Later entries win. The language comes from the address if it names one, then from the
    // article, then from the zub; an empty language of the article counts as none.
    return {
      ...changes,
      ...(stored && { category: stored }),
      ...translation,
      lang: translation.lang ?? (changes.lang || (zubs.get()[changes.zubID]?.language ?? '')),
    }
  }

  const { errors, fold, check } = useFormErrors<keyof ArticleErrors, ArticleFold>({
    form,
    validate: () =>
      validateArticle(form, {
        hasFiles: uploadApi.visible.length > 0,
        needsComment: needsComment.value,
        categoryInvalid: place.isCategoryInvalid.value,
      }),
    refusals: tooLongIn(['title', 'text', 'tags']),
    invalidText: () => t('The form is not valid. Please check the highlighted areas.', 'news'),
    foldOf,
    // The questions come after the validation, so nobody is asked about the main category while
    // the title is still missing.
    mayGoOn: () => questions.mayGoOn(),
  })

  const item = useItemForm<ArticleAnswer, Stored>({
    record,
    check,
    kind: 'article',
    fieldsOf,
    adopt({ detail, wire }, source) {
      // Files and pool belong to the version that the member goes on with, which need not be the
      // one in force.
      const { attachementPoolID: poolId, attachements } = versionToEdit(detail)
      const subject = { articleID: detail.article.ID, poolId, transferID: source?.transfer?.ID }
      uploadApi.adopt(subject, attachements, wire.type === 'TEMPLATE')
    },
    edit: isEdit ? { ID: editID } : undefined,
    listPath: () => '/handbooks',

    prepare: { load: () => handbookCategories.load(), isReady: () => handbookCategories.isResolved },
    // Fills the category only if none is set yet. It relies on the categories loaded by `prepare`:
    // without them no path is found, and `chosenCategory` gives null, as it does for a handbook's
    // root.
    preset: () => input.fill(() => (form.category ??= chosenCategory(routeParams.id('categoryID')))),
    templateChoice: () => ({ templateID: defaultTemplateOf(form.category) }),
    // `zubID` may be 0 here, which does no harm: `toStored` uses it only together with a transfer,
    // and none is passed.
    read: async ({ ID }) => toStored(await handbooks.formAnswer(ID), zubID),
    toDetail: (answer, { transfer }) => toStored(answer, zubID, transfer),
    about: ({ detail, wire, isLocked }) => ({
      itemType: 'article',
      itemID: detail.article.ID,
      zubID: detail.article.zubID,
      isLocked,
      renew: wire.type === 'TEMPLATE',
      templateID: toNumber(wire.templateID),
    }),
    // Only "closed" shuts the form. An approver who finds somebody else's proposal "open" can go
    // on editing it.
    isClosed: (stored) => revisionOf(stored) === 'closed',

    storedFiles: async ({ ID }) => versionToEdit(await handbooks.detail(ID)).attachements,
    // Drafts skip validation and questions, so an incomplete form can be kept.
    saveDraft: (hiddenItemID, extras) => saveArticleDraft(form, hiddenItemID, extras),
  })
  const { frame, edited } = item

  const submit = useItemSave(item, {
    title: () => (isEdit ? t('Edit article', 'handbook') : t('New article', 'handbook')),
    saveText: () => t('Save', 'handbook'),
    save: (stored, extras) => saveArticle(form, stored?.ID, { ...extras, isEdit }),
    readSaved: async ({ ID }) => toSaved((await handbooks.detail(ID)).article),
    details: () => [handbookCategories.find(form.category ?? 0)?.name],
    newest: () => newestArticles,
    // A minor change gives undefined, because it adds no version.
    newestOfEdit: (stored) =>
      form.newVersion ? newestVersions(stored, edited.value?.detail.article) : undefined,
  })

  const needsComment = computed(() => isEdit && zubs.get()[form.zubID]?.versionCommentsRequired === 'Y')
  async function startAnew(templateID: number): Promise<void> {
    // `fieldsOf` reads the mark while `switchTemplate` runs, so it has to be set before. It is
    // cleared afterwards so that later fills take over the article's category again.
    givenUp = input.mark()
    await frame.templates.switchTemplate(templateID)
    givenUp = undefined
  }
  // Null as long as no stored article is there. A new article's chosen category thus differs from
  // it and is checked, while no category at all equals it and raises no error.
  const storedCategory = () => (edited.value ? categoryOf(edited.value.detail.article) : null)
  // Without `startAnew` a change of category offers no template, so the content of a stored
  // article is never replaced this way.
  const place = useArticleCategory(form, {
    stored: storedCategory,
    startAnew: isEdit ? undefined : startAnew,
  })

  // `isChecked` is read once, while the controller is made. The draft of an edit skips the check
  // for changes.
  const questions = useSaveQuestions(form, {
    isEdit,
    isChecked: !frame.templates.originalPostID,
    // Title, text, category and uploads decide. For article 40 with its title "Pool", text and
    // category untouched and no upload, this is false, and the first try to save a new version
    // stops.
    hasChanged() {
      const { title, text } = edited.value?.detail.article.curentVersion ?? {}
      // An emptied category does not count as a move.
      const isMoved = form.category !== null && form.category !== storedCategory()
      return form.title !== title || form.text !== text || isMoved || Boolean(uploadApi.ticket)
    },
  })

  // Unwraps the refs at the top level only: `ctrl.isUnchanged` is a plain value, but refs further
  // down, as in `ctrl.frame.start.isLoading.value`, still need `.value`.
  return proxyRefs({
    form,
    isEdit,
    uploadApi,
    frame,
    errors,
    submit,
    fold,
    needsComment,
    revision: computed(() => edited.value && revisionOf(edited.value)),
    /** What was said about the version that the member goes on with; markup. */
    refusal: computed(() => {
      const { detail } = edited.value ?? {}
      return detail && versionToEdit(detail).approval === 'declined' ? detail.feedback : undefined
    }),
    isUnchanged: questions.isUnchanged,
    approvers: place.approvers,
    isCategoryInvalid: place.isCategoryInvalid,
    setCategory: place.setCategory,
    /** Whoever is told of an article's rights may change them. */
    hasAdministrationRight: computed(
      () => mayAdministrate.value || Boolean(edited.value && form.rightChoice),
    ),
  })
}

/** The controller of the article form. Its parts reach it through `useArticleForm`. */
export const { open: useArticleFormCtrl, use: useArticleForm } = formCtrl(createCtrl)
