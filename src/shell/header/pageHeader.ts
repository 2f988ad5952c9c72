import type { IconNode } from 'lucide'
import { computed, onScopeDispose, shallowReactive, toValue, type MaybeRefOrGetter } from 'vue'
import { isAndroidBrowser } from '@/platform/device'
import type { MenuAction } from '@/ui/dialogs/menuAction'

/** The screen's one main action. It is drawn at the bottom, and nowhere else. */
export interface HeaderAction {
  /** "Send" when missing. */
  title?: string
  /** What has kept the last try from being done. */
  notice?: string
  disabled?: boolean
  busy?: boolean
  run: () => unknown
}

interface HeaderButton {
  label: string
  icon: IconNode
  run: () => unknown
}

/** A search within the screen. It takes the place of the search through everything. */
export interface HeaderSearch {
  placeholder?: string
  /** What is being searched for; the field stays open while there is something. */
  text: string
  /** Called with "" when the member closes the field. */
  submit: (text: string) => unknown
}

export interface HeaderState {
  /** Shown as it is: it may well be the name of an item or a chat. */
  title: string
  subTitle?: string
  /** Android has a back key, so there the arrow shows only when it is forced. */
  back?: boolean | 'force'
  action?: HeaderAction | false
  search?: HeaderSearch | false
  buttons?: readonly HeaderButton[]
  /** There is nothing to read anew, or only with a loss of what the member has entered. */
  isStatic?: boolean
  /** The overflow menu. Falsy rows are left out, so that a row can be written `mayEdit && { ... }`. */
  menu?: readonly (MenuAction | false | null | undefined)[]
  /** The picture of the chat or of its partner. */
  chatImage?: string
  /** Stands in for a missing picture in place of the title's initials. */
  chatIcon?: IconNode
  /** Why the chat partner is away. */
  chatAbsentTooltip?: string
}

const storedStates = shallowReactive<{ state: MaybeRefOrGetter<HeaderState> }[]>([])
const current = computed<HeaderState>(() => toValue(storedStates.at(-1)?.state) ?? { title: '' })

/** What the header bar shows: the newest of the states that screens, dialogs and panels have laid on it. */
export const pageHeader = {
  get state(): HeaderState {
    return current.value
  },

  get title(): string {
    return current.value.title
  },

  get subTitle(): string {
    return current.value.subTitle ?? ''
  },

  get backButton(): boolean {
    const { back } = current.value
    return back === 'force' || (back === true && !isAndroidBrowser())
  },

  /** Covers the header until the returned function is called, which brings back what lay beneath. */
  takeOver(state: MaybeRefOrGetter<HeaderState>): () => void {
    const entry = { state }
    storedStates.push(entry)
    return function restoreState() {
      const depth = storedStates.indexOf(entry)
      if (depth >= 0) storedStates.splice(depth, 1)
    }
  },
}

/**
 * Declares the header for as long as the calling component lives. A getter keeps it up to date:
 *
 *     usePageHeader(() => ({ title: t('Tasks', 'tasks'), back: true, action: { run: save, busy: saving.value } }))
 */
export function usePageHeader(state: MaybeRefOrGetter<HeaderState>): void {
  onScopeDispose(pageHeader.takeOver(state))
}
