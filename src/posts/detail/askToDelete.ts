/*
 * Asks the member to confirm the deletion of a post, with its title in the headline and a question
 * worded for its kind.
 */
import { zubWord } from '@/core/zubs/wording'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { PostKind } from '../post/postKinds'
import type { PostRecord } from '../post/postRecord'

/**
 * Functions, so that `t` and `zubWord` run when the question is asked, not when the module loads.
 * The `Record` type makes a new post kind without a question fail to compile.
 */
const QUESTIONS: Record<PostKind, () => string> = {
  news: () => t('Really delete this news for EVERYONE?', 'news'),
  idea: () => t('Really delete this idea for EVERYONE?', 'ideas'),
  handover: () =>
    t('Really delete this %handover for EVERYONE?', 'handover', {
      '%handover': zubWord('handover'),
    }),
}

/** Whether the member wants it gone. */
export const askToDelete = ({ itemType, title }: PostRecord): Promise<boolean> =>
  askToConfirm({
    headline: t('Delete "%title"?', 'news', { '%title': title }),
    text: QUESTIONS[itemType](),
    confirm: t('Delete', 'tasks'),
    danger: true,
  })
