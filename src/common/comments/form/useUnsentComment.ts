import { onScopeDispose } from 'vue'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { useLossPreventer } from '@/shell/form/lossPreventer'

interface UnsentComment {
  /** What the question is about: a screen may hold several threads. */
  excerpt: () => string
  hasContent: () => boolean
  /** Not for a reply or an edit. */
  offersDraft: () => boolean
  keep: () => unknown
  discard: () => void
}

/** Asks before an unsent comment is left behind, and keeps it where the app goes away without a question. */
export function useUnsentComment({ excerpt, hasContent, offersDraft, keep, discard }: UnsentComment): void {
  useLossPreventer(() => {
    const question = t(
      'You have an unsaved comment. Do you really want to leave this site and discard your comment?',
      'comments',
    )
    const draftHint = t(
      'You can also save a draft and continue later. (The draft will be saved temporarily on this device and cannot be continued on another device)',
      'comments',
    )
    return {
      isDirty: hasContent,
      headline: t('Unsaved comment', 'comments'),
      excerpt: excerpt(),
      hintText: offersDraft() ? `${question} ${draftHint}` : question,
      stayText: t('Cancel', 'comments'),
      discardText: t('Discard', 'comments'),
      saveDraft: offersDraft() ? keep : undefined,
      onDiscard: discard,
      primary: 'draft',
      isKept: true,
    }
  })

  // A phone ends an app in the background without notice, for instance while the camera is open.
  const keepUnasked = () => hasContent() && !userCore.isCleared() && keep()
  const listening = new AbortController()
  const { signal } = listening
  window.addEventListener('pagehide', keepUnasked, { signal })
  document.addEventListener('visibilitychange', () => document.hidden && keepUnasked(), { signal })
  // Also when the server has ended the session: the comment waits for its author's next login.
  rootBus.on('logoutProcess', keepUnasked)
  onScopeDispose(() => listening.abort())
}
