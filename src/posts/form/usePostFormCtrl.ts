/*
 * Puts together the state and the actions behind the form for a post of one kind. The address and
 * the intent decide whether a post is edited and where a new one belongs; `useKeptInput` then
 * gives the record with the form, the input and the uploads. On that record build the checks of
 * `useFormErrors`, the loading and drafts of `useItemForm` and the submit of `useItemSave`, in
 * this order, as each needs the one before. What differs between news, ideas and handovers comes
 * from `postFormKinds` or from small choices by `kind`.
 */
import { computed, proxyRefs, reactive, watch } from 'vue'
import { createFormRecord } from '@/common/form/item/formRecord'
import { formCtrl } from '@/common/form/formCtrl'
import { tooLongIn, useFormErrors } from '@/common/form/useFormErrors'
import { useItemForm } from '@/common/form/item/useItemForm'
import { useItemSave } from '@/common/form/item/useItemSave'
import { useKeptInput } from '@/common/form/useKeptInput'
import { isGivenAsHidden, settleReach } from '@/common/pickers/recipients/allMembers'
import { isPlanned } from '@/common/item/isPlanned'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { userService } from '@/core/members/userService'
import { routeParams } from '@/core/navigation/routeParams'
import { rights } from '@/core/rights/rights'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { useIntent } from '@/shell/intents/useIntent'
import { ideaCategories } from '../ideas/ideaCategories'
import { postKinds, type PostKind } from '../post/postKinds'
import { VISIBILITY, type PostRecord } from '../post/postRecord'
import { postsApi, toPostDetail, type PostAnswer, type PostDetail } from '../post/postsApi'
import { createReachQuestion } from './confirmRecipients'
import { postFormKinds } from './formKinds'
import { applyPost } from './model/applyPost'
import { postInWords } from './model/inWords'
import { newPostForm, renewedTimes, type PostForm } from './model/postForm'
import { validatePost, type PostErrors } from './model/validate'
import { newestPosts, savePost, savePostDraft, toSaved } from './savePost'

type PostFold = 'accordionPublish' | 'accordionValidity' | 'accordionReaders' | 'accordionOptions'

function createCtrl(kind: PostKind) {
  const facts = postFormKinds[kind]
  const intent = useIntent(routeParams.get('intentID'))
  const editID = routeParams.id('id') ?? undefined
  const isEdit = editID !== undefined
  // The intent goes before the address: 5 in its infos wins over `/handovers/create/9`. With
  // neither it is 0.
  const zubID = intent?.infos.zubID ?? routeParams.id('zubID') ?? 0
  const addresseeID = routeParams.id('userID')

  const create = () => {
    const post = reactive(newPostForm(zubID))
    // `demand` reads `form` and `input`, which are taken from this very record further down. It
    // must not be called before they exist, or it would throw.
    return createFormRecord(post, {
      uploadBase: `${postKinds[kind].base}/attachement`,
      inWords: postInWords(kind),
      choice: ['deactivateOn', 'endsAfter'],
      byClock: () => renewedTimes(post),
      text: 'text',
      settle: settleReach(post),
      demand: settleVisibility,
    })
  }
  const record = useKeptInput(create, { isRead: isEdit })
  const { form, input, uploadApi } = record
  // A function and not a value, because the rights may arrive late and depend on the `zubID` that
  // the form has at that moment.
  const createPrivateRight = () => rights.hasAccess(form.zubID, kind, 'private')

  const isHidden = () => isGivenAsHidden(input)

  /**
   * A member who may not hide a post from others starts with one that is open to them, unless its template hides it. Whoever has
   * tried to hide it still says whom it is for.
   */
  function settleVisibility(): void {
    // Both -1, nothing chosen, and 0, hidden, lie below `VISIBILITY.public` and may be replaced
    // here.
    const isOpen = form.public >= VISIBILITY.public
    if (isEdit || isOpen || isHidden() || !rights.isResolved || createPrivateRight()) return
    const isForSome = form.recipientList.length > 0 || input.hasChanged('public')
    form.public = isForSome ? VISIBILITY.public : facts.openTo
  }

  /** Whether a save makes a new post. */
  const isNew = (): boolean => !isEdit || item.frame.templates.draftMergeConflict

  /** Whom the address names as the recipient. */
  const readAddressee = async () =>
    addresseeID ? userService.getUser(addresseeID).catch(() => undefined) : undefined

  async function fieldsOf({ post }: PostDetail, source?: TemplateRecord): Promise<Partial<PostForm>> {
    // A transferred template brings the `zubID` it was made in, so the one of this form is laid
    // over it.
    const item = source?.transfer ? { ...post, zubID } : post
    const fields = await applyPost(item, { isNew: isNew(), record: source })
    // No template addresses others than the address does.
    const addressee = source && (await readAddressee())
    // The addressee is set after the fields of the template, so it replaces their recipients. If
    // the lookup fails, it counts as absent and the template's recipients stay.
    return addressee ? { ...fields, recipientList: [addressee] } : fields
  }

  /** Its draft cannot say that a planned post is to come out at once. */
  function keepPublication(post: PostRecord): void {
    // "publication" keeps the date of the post. For one that is still planned this would leave it
    // planned, so it is turned into "now".
    if (form.publishTime === 'publication' && isPlanned(post)) form.publishTime = 'now'
  }

  /** An idea's category is sent by its name, which a colleague may have changed while the form was open. */
  async function hasCategory(): Promise<boolean> {
    // The errors must be read after this, since the check looks the category up in the list that
    // has just been renewed.
    await ideaCategories.lookAgain()
    return !errors.value.category
  }

  const { errors, fold, check } = useFormErrors<keyof PostErrors, PostFold>({
    form,
    // `isNew` reads `item`, which is created further down. On an edit this check would throw if it
    // ran before that.
    validate: () => validatePost(kind, form, { isNew: isNew(), hasFiles: uploadApi.visible.length > 0 }),
    refusals: tooLongIn(['title', 'text', 'tags']),
    invalidText: () => facts.texts().invalid,
    // One fold is opened at a time. If both the publish time and the tags are wrong, the one for
    // the publish time comes first.
    foldOf({ publishTime, deactivateOn, tags }) {
      if (publishTime) return 'accordionPublish'
      if (deactivateOn) return 'accordionValidity'
      return tags ? 'accordionOptions' : undefined
    },
    mayGoOn: { news: undefined, handover: createReachQuestion(form), idea: hasCategory }[kind],
  })

  const item = useItemForm<PostAnswer, PostDetail>({
    record,
    check,
    kind,
    intent,
    fieldsOf,
    adopt({ post, attachements }, source) {
      const { ID, attachementPoolID: poolId } = post
      const subject = { [facts.idField]: ID, poolId, transferID: source?.transfer?.ID }
      // The last argument tells whether the files belong to the hidden item of a template or draft
      // and not to a real post.
      uploadApi.adopt(subject, attachements, post.type === 'TEMPLATE')
    },
    catchUpBeside: ({ post }) => keepPublication(post),
    edit: isEdit ? { ID: editID } : undefined,
    listPath: () => postKinds[kind].path,

    prepare:
      kind === 'idea'
        ? { load: () => ideaCategories.loadAnew(), isReady: () => Boolean(zubs.getAllIdeaCategories()) }
        : undefined,
    async preset() {
      const addressee = await readAddressee()
      // The list is looked at after the wait, so whoever was picked in the meantime is not
      // replaced.
      if (addressee && !form.recipientList.length) input.fill(() => (form.recipientList = [addressee]))
    },
    read: ({ ID }) => postsApi(kind).formDetail(ID),
    toDetail: (answer) => toPostDetail(kind, answer),
    about: ({ post, isLocked }) => ({
      itemType: kind,
      itemID: post.ID,
      zubID: post.zubID,
      isLocked,
      templateID: post.templateID,
      renew: facts.renewsLock || post.type === 'TEMPLATE',
    }),

    storedFiles: async ({ ID }) => (await postsApi(kind).detail(ID, { background: true })).attachements,
    // Drafts are saved unchecked, with the ID of their hidden item and never that of the edited
    // post.
    saveDraft: (hiddenItemID, extras) => savePostDraft(kind, form, hiddenItemID, extras),
  })
  const { frame, edited } = item

  const submit = useItemSave(item, {
    title: () => facts.title(isEdit),
    saveText: () => (isEdit ? t('Save', 'news') : undefined),
    // Without a stored item there is no ID, and the save makes a new post.
    save: (stored, extras) => savePost(kind, form, stored?.ID, extras),
    readSaved: async ({ ID }) => toSaved(kind, (await postsApi(kind).detail(ID, { background: true })).post),
    newest: () => newestPosts(kind),
  })

  // For an edited post its own right to plan counts, even if it is false. The general right is
  // asked only while no such post is loaded.
  const may = computed(() => ({
    createPrivateRight: createPrivateRight(),
    createLaterRight: edited.value?.rights.prepare ?? rights.hasAccess(form.zubID, kind, 'prepare'),
  }))
  // Runs at once and again when the rights arrive or the `zubID` changes, so a choice made before
  // the rights were known is still put right.
  watch(() => [rights.isResolved, createPrivateRight()], input.enforce, { immediate: true })

  // Takes the refs at the top level out of their wrapping, so users write `ctrl.errors`. Those
  // within `frame` still need `.value`.
  return proxyRefs({
    kind,
    facts,
    form,
    may,
    isEdit,
    isHidden,
    frame,
    errors,
    submit,
    fold,
    uploadApi,
  })
}

/** The controller of the form for a news post, an idea or a handover. Its parts reach it through `usePostForm`. */
export const { open: usePostFormCtrl, use: usePostForm } = formCtrl(createCtrl)
