import { zubWord } from '@/core/zubs/wording'
import { t } from '@/i18n/lang'
import type { PostKind } from '../post/postKinds'
import { VISIBILITY } from '../post/postRecord'

interface PostFormKind {
  /** The names of the post in requests: of its uploads, and of the flag for the first draft of an edit. */
  idField: 'newsID' | 'ideaID' | 'handoverID'
  createFromField: 'createFromNews' | 'createFromIdea' | 'createFromHandover'
  /** Besides groups, single members can be recipients. */
  hasMembers: boolean
  /** Can go to all members, in place of recipients. */
  canReachEveryone: boolean
  /** The visibility of a new post if the member may not write one that is hidden from others. */
  openTo: number
  /** Is published at a chosen time, and ends by itself. */
  hasSchedule: boolean
  /** Needs a text, also when it has files. */
  needsText: boolean
  /** The lock is renewed for every post, not only for the hidden item of a draft. */
  renewsLock: boolean
  title: (isEdit: boolean) => string
  texts: () => Record<
    'title' | 'content' | 'public' | 'private' | 'chooseVisibility' | 'invalid' | 'alwaysRead',
    string
  >
}

export const postFormKinds: Record<PostKind, PostFormKind> = {
  news: {
    idField: 'newsID',
    createFromField: 'createFromNews',
    hasMembers: false,
    canReachEveryone: true,
    openTo: VISIBILITY.public,
    hasSchedule: true,
    needsText: false,
    renewsLock: false,
    title: (isEdit) => (isEdit ? t('Edit news', 'news') : t('New news', 'news')),
    texts: () => ({
      title: t('Add a title.', 'news'),
      content: t('Write some content.', 'news'),
      public: t('public', 'news'),
      private: t('Non public', 'news'),
      chooseVisibility: t('Select public or not public.', 'news'),
      invalid: t('The form is not valid. Please check the highlighted areas.', 'news'),
      alwaysRead: t('Non public news can always be read by ', 'news'),
    }),
  },
  idea: {
    idField: 'ideaID',
    createFromField: 'createFromIdea',
    hasMembers: true,
    canReachEveryone: true,
    openTo: VISIBILITY.everyone,
    hasSchedule: false,
    needsText: false,
    renewsLock: true,
    title: (isEdit) => (isEdit ? t('Edit idea', 'ideas') : t('New idea', 'ideas')),
    texts: () => ({
      title: t('Add a title.', 'ideas'),
      content: t('Write some content.', 'ideas'),
      public: t('public', 'ideas'),
      private: t('Non public', 'ideas'),
      chooseVisibility: t('Select public or not public.', 'ideas'),
      invalid: t('The form is not valid. Please check the highlighted areas.', 'ideas'),
      alwaysRead: t('Non public idea can always be read by ', 'ideas'),
    }),
  },
  handover: {
    idField: 'handoverID',
    createFromField: 'createFromHandover',
    hasMembers: true,
    canReachEveryone: false,
    openTo: VISIBILITY.public,
    hasSchedule: true,
    needsText: true,
    renewsLock: false,
    title(isEdit) {
      const word = { '%handoverWording': zubWord('handover') }
      return isEdit
        ? t('Edit %handoverWording', 'handover', word)
        : t('New %handoverWording', 'handover', word)
    },
    texts: () => ({
      title: t('Add a title.', 'handover'),
      content: t('Write some content.', 'handover'),
      public: t('public', 'handover'),
      private: t('Non public', 'handover'),
      chooseVisibility: t('Select public or not public.', 'handover'),
      invalid: t('The form is not valid. Please check the highlighted areas.', 'handover'),
      alwaysRead: t('Non public handover can always be read by ', 'handover'),
    }),
  },
}
