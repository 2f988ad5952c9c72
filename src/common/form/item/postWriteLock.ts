import { onScopeDispose, watch } from 'vue'
import { serverWords } from '@/core/errors/serverWords'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { isLackOfNetwork } from '@/core/http/refusals'
import { appHistory } from '@/core/navigation/appHistory'
import { t } from '@/i18n/lang'
import { detached } from '@/lib/detached'
import { untilAnswered } from '@/lib/useRetries'
import { confirmModal, type ConfirmHandle } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'

const RENEWAL_MS = 60_000

export interface LockTarget {
  /** Calendar events and all kin of tasks are a "task", with their `taskID` as `itemID`. */
  itemType: 'task' | 'article' | 'handover' | 'news' | 'idea'
  itemID: number
  zubID: number
  /** The detail answer's `isLocked`: another member is editing the item. */
  isLocked: boolean
  /** For templates, ideas, calendar events, repair orders, guest requests and task-tool items. */
  renew?: boolean
}

/** What the console says of a failure, and the refusal that is none. */
const ACTIONS = {
  lock: { complaint: 'Locking post was not successfull!', harmless: 'item already locked' },
  refreshLock: { complaint: 'Refreshing lock was not successfull!', harmless: undefined },
  unlock: { complaint: 'Error unlocking post!', harmless: 'no locks found' },
}

/**
 * Whether it went through. The member is never troubled with a lock's failure: the form stays usable. Rejects for a release that has
 * not reached the server.
 */
async function send(action: keyof typeof ACTIONS, { itemType, itemID, zubID }: LockTarget): Promise<boolean> {
  const { complaint, harmless } = ACTIONS[action]
  try {
    // The release is sent while the page goes away, and has to outlive it.
    ensureSuccess(
      await ajax(`postWriteLock/${action}`, { keepalive: true }).post({ itemType, itemID, zubID }),
    )
    return true
  } catch (error) {
    const isHarmless = serverWords(error) === harmless
    if (!isHarmless) console.error(complaint, error)
    if (action === 'unlock' && isLackOfNetwork(error)) throw error
    return isHarmless
  }
}

/** What open forms hold. */
const held = new Set<LockTarget>()
const isHeldAgain = ({ itemType, itemID }: LockTarget) =>
  [...held].some((other) => other.itemType === itemType && other.itemID === itemID)

/** Takes the lock and keeps it until the returned function is called, even if that is before the server has answered. */
function hold(target: LockTarget): () => void {
  const isTaken = send('lock', target)
  held.add(target)
  async function refresh(): Promise<void> {
    if (await isTaken) await send('refreshLock', target)
  }
  const renewal = target.renew ? setInterval(() => void refresh(), RENEWAL_MS) : undefined

  /** The member may have opened the item's form again by the time that this gets through. */
  async function unlock(): Promise<void> {
    if ((await isTaken) && !isHeldAgain(target)) await send('unlock', target)
  }
  return () => {
    clearInterval(renewal)
    held.delete(target)
    detached(() => void untilAnswered(unlock))
  }
}

function askToEditAnyway(): ConfirmHandle {
  return confirmModal.open({
    headline: t('Post is already being edited', 'home'),
    text: t(
      'This post is already being edited by another user at the moment. Do you want to edit it anyway? Warning! This may lead to version conflicts and/or loss of changes.',
      'home',
    ),
    buttons: [
      { id: 'cancel', text: t('Cancel', 'home') },
      { id: 'edit', text: t('Edit anyway', 'home'), variant: 'danger' },
    ],
  })
}

/**
 * Holds the server's edit lock for as long as the calling form lives, so that a second editor is warned.
 * `target` gives nothing until the item has loaded, and for a new item; its first value counts.
 */
export function usePostWriteLock(target: () => LockTarget | null | undefined | false): void {
  let question: ConfirmHandle | undefined
  let wanted: LockTarget | undefined
  let release: (() => void) | undefined

  function take(): void {
    if (wanted) release ??= hold(wanted)
  }

  function giveBack(): void {
    release?.()
    release = undefined
  }

  async function begin(): Promise<void> {
    const item = target()
    if (!item) return
    if (!item.itemID) {
      console.error('No itemID found to generate postWriteLock!')
      return
    }
    if (item.isLocked) {
      question = askToEditAnyway()
      const choice = await unlessDismissed(question)
      if (choice?.id === 'cancel') await appHistory.leave()
      if (choice?.id !== 'edit') return
    }
    wanted = item
    take()
  }

  watch(() => Boolean(target()), begin, { immediate: true })

  // A page that the browser has put aside may come back with the form still open.
  window.addEventListener('pagehide', giveBack)
  window.addEventListener('pageshow', take)
  onScopeDispose(() => {
    window.removeEventListener('pagehide', giveBack)
    window.removeEventListener('pageshow', take)
    question?.dismiss()
    giveBack()
  })
}
