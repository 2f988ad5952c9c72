import { inject, markRaw, shallowReactive, type Component, type InjectionKey } from 'vue'
import { appLock } from '@/lib/appLock'
import { Cancellable, createEventBus } from '@/lib/eventBus'
import { rootBus } from '@/lib/rootBus'
import { DialogDismissed, SCREEN_LEFT } from './DialogDismissed'

/** "close" ends a dialog with a result, "dismiss" without one. */
export type CloseKind = 'close' | 'dismiss'

export interface DialogHandle<Result = unknown> {
  /** Rejects with `DialogDismissed` when the member leaves without an answer. */
  readonly result: Promise<Result>
  /** Both answer whether the dialog is gone: a `beforeClose` listener may keep it open. */
  close(value: Result): boolean
  dismiss(reason?: string): boolean
  /** Returns the function that unsubscribes. */
  onBeforeClose(listener: (event: Cancellable, kind: CloseKind) => void): () => void
}

/**
 * What a dialog speaks for, from the lowest to the highest: a screen; the PIN lock; the session, which the lock's own
 * requests need as well; the end of everything on the page.
 */
const RANKS = ['screen', 'lock', 'session', 'end'] as const

export type DialogRank = (typeof RANKS)[number]

export interface DialogOptions {
  /** While a dialog is open, those of a lower rank wait to be shown. The default is "screen". */
  rank?: DialogRank
  /** Only its own code ends it: back, Escape, the backdrop and `dismissAll` do not. */
  persistent?: boolean
  /** It speaks for the app, not for the screen under it, and stays when that screen is left. */
  outlivesScreen?: boolean
}

export interface OpenDialog extends DialogHandle, DialogOptions {
  readonly id: number
  readonly component: Component
  readonly props: object
  /** The member's attempt to leave, which a persistent dialog ignores. */
  leave(reason: string): void
  /** Dismisses without asking the `beforeClose` listeners. */
  destroy(reason: string): void
}

type PropsOf<C> = C extends new (...args: never[]) => { $props: infer Props }
  ? Props
  : C extends (props: infer Props, ...rest: never[]) => unknown
    ? Props
    : never

/** A dialog's result is what its component emits as `close`. */
type ResultOf<C> = PropsOf<C> extends { onClose?: (value: infer Result) => unknown } ? Result : unknown

const stack = shallowReactive<OpenDialog[]>([])
/** Opened under a dialog of a higher rank, and not shown yet. */
let waiting: OpenDialog[] = []
let lastId = 0

const rankOf = ({ rank = 'screen' }: DialogOptions) => RANKS.indexOf(rank)
const highestRank = () => Math.max(0, ...stack.map(rankOf))
const isOpen = (dialog: OpenDialog) => stack.includes(dialog) || waiting.includes(dialog)

/** Shows a dialog, or lets it wait for its turn. */
function enter(dialog: OpenDialog): void {
  if (rankOf(dialog) < highestRank()) waiting.push(dialog)
  else stack.push(dialog)
  appLock.set(highestRank() > 0)
}

function leave(dialog: OpenDialog): void {
  waiting = waiting.filter((other) => other !== dialog)
  if (!stack.includes(dialog)) return
  stack.splice(stack.indexOf(dialog), 1)
  // The highest first, so that those below go on waiting for it.
  const next = waiting.toSorted((a, b) => rankOf(b) - rankOf(a))
  waiting = []
  next.forEach(enter)
  appLock.set(highestRank() > 0)
}

function open<C extends Component, Result extends ResultOf<C> = ResultOf<C>>(
  component: C,
  props: PropsOf<C> & object,
  options: DialogOptions = {},
): DialogHandle<Result> {
  const bus = createEventBus<{ beforeClose: [event: Cancellable, kind: CloseKind] }>()
  let resolve: (value: Result) => void
  let reject: (reason: DialogDismissed) => void
  const result = new Promise<Result>((...settlers) => ([resolve, reject] = settlers))
  // A dismissal is no failure: whoever ignores the result must not cause an unhandled rejection.
  result.catch(() => undefined)

  function remove(settle: () => void) {
    settle()
    leave(dialog)
  }

  function end(kind: CloseKind, settle: () => void): boolean {
    if (!isOpen(dialog)) return true
    const event = new Cancellable()
    bus.emit('beforeClose', event, kind)
    if (!event.defaultPrevented) remove(settle)
    return !isOpen(dialog)
  }

  const handle: DialogHandle<Result> = {
    result,
    close: (value) => end('close', () => resolve(value)),
    dismiss: (reason = 'cancel') => end('dismiss', () => reject(new DialogDismissed(reason))),
    onBeforeClose: (listener) => bus.on('beforeClose', listener),
  }
  const dialog: OpenDialog = markRaw(
    Object.assign(handle, options, {
      id: ++lastId,
      component,
      props,
      leave(reason: string) {
        if (!options.persistent) handle.dismiss(reason)
      },
      destroy: (reason: string) => remove(() => reject(new DialogDismissed(reason))),
    }),
  )
  enter(dialog)
  return handle
}

function belowFirstToStay(list: OpenDialog[]): OpenDialog[] {
  const firstToStay = list.findIndex(({ persistent, outlivesScreen }) => persistent || outlivesScreen)
  return firstToStay < 0 ? [...list] : list.slice(0, firstToStay)
}

export const dialogs = {
  /**
   * Shows a component above everything else. Its root is a `BottomSheet`, `CenteredDialog` or
   * `FullScreenDialog`, and it ends by emitting `close` with the result or `dismiss`. The linter cannot see
   * into components, so name the result where you keep the handle: `const sheet: DialogHandle<Room> = …`.
   */
  open,

  /** Shows one again that has been left, as it was. Whoever has opened it does not wait for its result any more. */
  reopen(dialog: OpenDialog): void {
    dialog.onBeforeClose((_, kind) => kind === 'close' && rootBus.emit('readAnew', 'outdated'))
    enter(dialog)
  },

  /** Those on show, bottom to top. */
  get stack(): readonly OpenDialog[] {
    return stack
  },

  get top(): OpenDialog | undefined {
    return stack.at(-1)
  },

  /** Whether something that hides the app, such as the PIN lock, lies above the dialog of a screen. */
  isLocked: (dialog: OpenDialog): boolean => rankOf(dialog) === 0 && highestRank() > 0,

  /** Top down. `force` also ends persistent dialogs and asks no listener, as a logout must. */
  dismissAll(reason = 'cancel', { force = false } = {}): void {
    for (const dialog of [...stack, ...waiting].reverse()) {
      if (force) dialog.destroy(reason)
      else dialog.leave(reason)
    }
  },

  /** Ends the dialogs of a screen that is being left. One that stays keeps those that were opened from it. */
  dismissWithScreen(): void {
    const ending = [...belowFirstToStay(stack), ...belowFirstToStay(waiting)]
    for (const dialog of ending.reverse()) dialog.destroy(SCREEN_LEFT)
  },
}

export const dialogKey: InjectionKey<OpenDialog> = Symbol('dialog')

/** The dialog that the calling component stands in, if any. */
export function useDialog(): OpenDialog | undefined {
  return inject(dialogKey, undefined)
}

// Subscribed on import, so ahead of every screen's own listener: back belongs to the topmost thing.
rootBus.on('beforeGoBack', (event) => {
  if (!dialogs.top || event.defaultPrevented) return
  event.preventDefault()
  dialogs.top.leave('backPressed')
})
